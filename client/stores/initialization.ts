import { defineStore } from 'pinia'
import { ref, shallowRef } from 'vue'
import type * as P from '#protocol'
import { unbuilt } from '../unbuilt.ts'

/** The road that every session takes: at the start, after signing in and out, and after every reconnection. */
export const useInitializationStore = defineStore('initialization', () => {
  const bootError = shallowRef<P.Error.Error | string | null>(null)
  const isInitializing = ref(true)
  /** Never fails: what went wrong stands in `bootError`. Without arguments it takes the stored requester. */
  const initializeApp: (requester?: P.Auth.Requester | null, resetStores?: boolean, force?: boolean) => Promise<void> =
    unbuilt
  function $reset() {
    bootError.value = null
    isInitializing.value = true
  }
  return { bootError, isInitializing, initializeApp, $reset }
})
