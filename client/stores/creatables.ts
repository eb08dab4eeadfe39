import { defineStore } from 'pinia'
import type * as P from '#protocol'
import { unbuilt } from '../unbuilt.ts'

/** Brings the change of anything created to the store that holds it. */
export const useCreatablesStore = defineStore('creatables', () => {
  const applyCreatableEvent: (event: P.Creatable.CreatableEvent) => void = unbuilt
  return { applyCreatableEvent }
})
