import { defineStore } from 'pinia'
import { ref } from 'vue'
import type { RouteLocationRaw } from 'vue-router'
import { resetAt } from '../session/resetStores.ts'

export interface AlertEntry {
  type: 'danger' | 'info'
  title: string
  body: string
  /** Opened when the alert is chosen. */
  route?: RouteLocationRaw
  identifier: string
}

const ALERT_LIFETIME = 10_000
const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789'

export function createAlertEntry(
  type: AlertEntry['type'],
  title: string,
  body: string,
  route?: RouteLocationRaw,
): AlertEntry {
  const identifier = Array.from({ length: 6 }, () => LETTERS[Math.floor(Math.random() * LETTERS.length)]).join('')
  return { type, title, body, route, identifier }
}

/** Short notes in a corner of the page, newest first. Each goes by itself after ten seconds. */
export const useAlertStore = defineStore('alert', () => {
  const alerts = ref<AlertEntry[]>([])
  function addAlert(alert: AlertEntry) {
    alerts.value.unshift(alert)
    setTimeout(removeAlert, ALERT_LIFETIME, alert.identifier)
  }
  const addErrorAlert = (title: string, body: string) => addAlert(createAlertEntry('danger', title, body))
  const addNotificationAlert = (title: string, body: string, route?: RouteLocationRaw) =>
    addAlert(createAlertEntry('info', title, body, route))
  function removeAlert(identifier: string) {
    const at = alerts.value.findIndex(alert => alert.identifier === identifier)
    if (at >= 0) alerts.value.splice(at, 1)
  }
  function clearAlerts() {
    alerts.value = []
  }
  return { alerts, addAlert, addErrorAlert, addNotificationAlert, removeAlert, clearAlerts, $reset: clearAlerts }
})

resetAt('newSession', useAlertStore)
