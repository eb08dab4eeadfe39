import { defineStore } from 'pinia'
import { ref } from 'vue'
import type { RouteLocationRaw } from 'vue-router'
import { registerReset } from './resetStores.ts'

export interface AlertEntry {
  type: 'danger' | 'info'
  title: string
  body: string
  /** Route that a click on the alert opens. */
  route?: RouteLocationRaw
  identifier: string
}

/** Time for which an alert is visible, in milliseconds. */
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

/** Alerts in a corner of the page, newest first. Each disappears after ten visible seconds. */
export const useAlertStore = defineStore('alert', () => {
  const alerts = ref<AlertEntry[]>([])
  const timers = new Map<string, ReturnType<typeof setTimeout>>()
  let isCovered = false
  const startTime = ({ identifier }: AlertEntry) =>
    timers.set(identifier, setTimeout(removeAlert, ALERT_LIFETIME, identifier))
  /** Stops the timers while a notice covers the alerts, and restarts them afterwards. */
  function setCovered(covered: boolean) {
    isCovered = covered
    for (const timer of timers.values()) clearTimeout(timer)
    timers.clear()
    if (!covered) alerts.value.forEach(startTime)
  }
  function addAlert(alert: AlertEntry) {
    alerts.value.unshift(alert)
    if (!isCovered) startTime(alert)
  }
  const addErrorAlert = (title: string, body: string) => addAlert(createAlertEntry('danger', title, body))
  const addNotificationAlert = (title: string, body: string, route?: RouteLocationRaw) =>
    addAlert(createAlertEntry('info', title, body, route))
  function removeAlert(identifier: string) {
    clearTimeout(timers.get(identifier))
    timers.delete(identifier)
    const at = alerts.value.findIndex(alert => alert.identifier === identifier)
    if (at >= 0) alerts.value.splice(at, 1)
  }
  function clearAlerts() {
    alerts.value = []
  }
  return {
    alerts,
    setCovered,
    addAlert,
    addErrorAlert,
    addNotificationAlert,
    removeAlert,
    clearAlerts,
    $reset: clearAlerts,
  }
})

registerReset('newSession', useAlertStore)
