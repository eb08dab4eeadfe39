import { defineStore } from 'pinia'
import { ref } from 'vue'
import type { RouteLocationRaw } from 'vue-router'
import { unbuilt } from '../unbuilt.ts'

export interface AlertEntry {
  type: 'danger' | 'info'
  title: string
  body: string
  /** Opened when the alert is chosen. */
  route?: RouteLocationRaw
  identifier: string
}

export const createAlertEntry: (
  type: AlertEntry['type'],
  title: string,
  body: string,
  route?: RouteLocationRaw,
) => AlertEntry = unbuilt

/** Short notes in a corner of the page, newest first. Each goes by itself after ten seconds. */
export const useAlertStore = defineStore('alert', () => {
  const alerts = ref<AlertEntry[]>([])
  const addAlert: (alert: AlertEntry) => void = unbuilt
  const addErrorAlert = (title: string, body: string) => addAlert(createAlertEntry('danger', title, body))
  const addNotificationAlert = (title: string, body: string, route: RouteLocationRaw) =>
    addAlert(createAlertEntry('info', title, body, route))
  const removeAlert: (identifier: string) => void = unbuilt
  function clearAlerts() {
    alerts.value = []
  }
  return { alerts, addAlert, addErrorAlert, addNotificationAlert, removeAlert, clearAlerts, $reset: clearAlerts }
})
