import * as P from '#protocol'
import { assertIsQualifiedCatalog, Catalog } from '../../model/creatables/catalog.ts'
import type { Owner } from '../../model/owner.ts'
import { getRequester } from '../../session/requester.ts'
import { unbuilt } from '../../unbuilt.ts'
import type { AnyId } from '../../util/ids.ts'
import { entityRequests, entityStore } from '../core.ts'

export function catalogStorePart() {
  const { map: catalogs, ops } = entityStore('Catalog', {
    check: assertIsQualifiedCatalog,
    model: Catalog,
    create: 'drop',
  })
  const askForCatalogs = (boundary: P.Data.Boundary) =>
    P.CommerceGetCatalogs(new P.Auth.CreatableRequest({ boundary, requester: getRequester() }))
  const requests = entityRequests('Catalogs', { ask: askForCatalogs, get: ops.getCatalog, set: ops.setCatalog })

  const changeCatalog: (id: AnyId, change: P.Commerce.CatalogChange) => Promise<void> = unbuilt
  const createCatalog: (
    owner: Owner,
    fields: { description?: string; name: string; visibility: P.Common.Visibility },
  ) => Promise<number> = unbuilt

  return { askForCatalogs, operations: { catalogs, ...ops, ...requests, changeCatalog, createCatalog } }
}
