import { defineStore } from 'pinia'
import type * as P from '#protocol'
import { NestedMap } from '../containers/nestedMap.ts'
import { type AnyId, idValue } from '../util/ids.ts'

export const useStructureStore = defineStore('structure', () => {
  const schemas = new NestedMap<number, number, P.Torvel.Schema>({ reactive: true })
  const getSchema = (first: AnyId, second: AnyId) => schemas.get(idValue(first), idValue(second))
  return { schemas, getSchema, $reset() {} }
})
