import { describe, expect, it, vi } from 'vitest'
import { computed } from 'vue'
import * as P from '#protocol'
import { assertIsQualifiedCatalog, Catalog } from '../model/creatables/catalog.ts'
import { entityRequests, entityStore } from './entityStore.ts'

const creator = P.Auth.Creator.AccountId(new P.Id.AccountId(1))
const record = (id: number) => new P.Commerce.Catalog({ id: new P.Id.CatalogId(id), creator })
const incomplete = new P.Commerce.Catalog({ id: new P.Id.CatalogId(9) })
const build = (create: 'store' | 'drop') =>
  entityStore('Catalog', { check: assertIsQualifiedCatalog, model: Catalog, create })

describe('entityStore', () => {
  it('applies changes to its entities, reactively', () => {
    const { ops } = build('drop')
    const name = computed(() => ops.getCatalog(3)?.name)
    expect(name.value).toBeUndefined()
    ops.setCatalog(record(3))
    ops.applyCatalogChange(new P.Id.CatalogId(3), P.Commerce.CatalogChange.Name(new P.Common.Name('Pixel')))
    expect(name.value).toBe('Pixel')
    ops.applyCatalogChange(4, P.Commerce.CatalogChange.Name(new P.Common.Name('nobody')))
    expect(() => ops.setCatalog(incomplete)).toThrow(/\[assertIsQualifiedCatalog]: Catalog lacks required fields\.$/)
  })

  it('stores or ignores created entities', () => {
    const creation = P.Commerce.CatalogChange.Create(record(5))
    const [storing, dropping] = [build('store'), build('drop')]
    storing.ops.applyCatalogChange(5, creation)
    dropping.ops.applyCatalogChange(5, creation)
    expect([storing.map.size, dropping.map.size]).toEqual([1, 0])
    dropping.ops.setCatalog(record(5))
    expect(() => dropping.ops.applyCatalogChange(5, creation)).toThrow(/existing catalog/)
  })
})

describe('entityRequests', () => {
  function requests(badRecord?: 'stop') {
    const { map, ops } = build('drop')
    const ask = vi.fn(async ({ value }: P.Data.Boundary) => ({
      values: (value as P.Data.ValueIdList).values.map(id => (id.value === 9 ? incomplete : record(id.value))),
    }))
    return { map, ask, ...entityRequests('Catalogs', { ask, get: ops.getCatalog, set: ops.setCatalog, badRecord }) }
  }

  it('requests only missing entities', async () => {
    const { ask, requestCatalogs, ensureCatalogs } = requests()
    await requestCatalogs([1])
    expect((await ensureCatalogs([1, 2])).map(({ id }) => id)).toEqual([2])
    await ensureCatalogs([1, 2])
    expect(ask).toHaveBeenCalledTimes(2)
  })

  it('skips invalid records, or stops at the first one', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {})
    const skipping = requests()
    expect(await skipping.requestCatalogs([1, 9, 2])).toHaveLength(2)
    expect(log).toHaveBeenCalledOnce()
    const stopping = requests('stop')
    await expect(stopping.requestCatalogs([1, 9, 2])).rejects.toThrow('Catalog lacks required fields.')
    expect([...stopping.map.keys()]).toEqual([1])
    log.mockRestore()
  })
})
