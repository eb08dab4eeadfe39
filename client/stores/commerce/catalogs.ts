import * as P from '#protocol'
import { getRequester } from '../../identity/requester.ts'
import { assertIsQualifiedCatalog, Catalog } from '../../model/creatables/catalog.ts'
import { creatorOf, type Owner } from '../../model/owner.ts'
import { descriptionOf } from '../../requests/description.ts'
import { type AnyId, idValue } from '../../util/ids.ts'
import { creatableRequest, entityRequests, entityStore, requireIdAndChange } from '../entityStore.ts'
import { read } from '../../requests/retry.ts'

export function catalogStorePart() {
  const { map: catalogs, ops } = entityStore('Catalog', {
    check: assertIsQualifiedCatalog,
    model: Catalog,
    create: 'drop',
  })
  const askForCatalogs = (boundary: P.Data.Boundary) => read(P.CommerceGetCatalogs, creatableRequest(boundary))
  const requests = entityRequests('Catalogs', { ask: askForCatalogs, get: ops.getCatalog, set: ops.setCatalog })

  function send(id: AnyId, change: P.Commerce.CatalogChange) {
    const catalogId = new P.Id.CatalogId(idValue(id))
    return P.CommerceChangeCatalog(new P.Commerce.ChangeCatalogInput({ catalogId, change, requester: getRequester() }))
  }
  async function changeCatalog(id: AnyId, change: P.Commerce.CatalogChange): Promise<void> {
    await send(id, change)
    ops.applyCatalogChange(id, change)
  }
  /** Creates a catalog and returns its ID. The store holds the catalog only after a request for it. */
  async function createCatalog(
    owner: Owner,
    { description, name, visibility }: { description?: string; name: string; visibility: P.Common.Visibility },
  ): Promise<number> {
    const record = new P.Commerce.Catalog({
      creator: creatorOf(owner),
      description: descriptionOf(description),
      name: new P.Common.Name(name),
      visibility,
    })
    const event = await send(0, P.Commerce.CatalogChange.Create(record))
    const { id, change } = requireIdAndChange(event, 'catalogId', 'Commerce/createCatalog')
    ops.applyCatalogChange(id, change)
    return id.value
  }

  return { askForCatalogs, operations: { catalogs, ...ops, ...requests, changeCatalog, createCatalog } }
}
