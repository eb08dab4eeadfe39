import { defineStore } from 'pinia'
import { bootError, isStarting } from './phase.ts'
import { initializeApp } from './session.ts'

export const useInitializationStore = defineStore('initialization', () => {
  function $reset() {
    bootError.value = null
    isStarting.value = true
  }
  return { bootError, isInitializing: isStarting, initializeApp, $reset }
})
