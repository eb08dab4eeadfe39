import type * as P from '#protocol'
import type { Call } from './calls/handler.ts'
import { isPublic } from './creatables/find.ts'
import { type Kind, kinds, tableOf } from './creatables/kinds.ts'
import { isSameOwner } from './creatables/owners.ts'

/**
 * Removes everything that an account or a group owned, except its pictures. Keeps public entities and creations with a
 * product, since others may have licenses for them.
 */
export function deleteOwnedEntities(call: Call, owner: P.Auth.Creator) {
  const forSale = new Set(call.data.products.values().map(({ kind }) => kind?.value.value))
  for (const kind of Object.keys(kinds) as Kind[])
    if (kind !== 'Asset')
      for (const [key, entity] of [...tableOf(call, kind).range()])
        if (isSameOwner(entity.creator, owner) && !isPublic(entity) && !(kind === 'Creation' && forSale.has(key)))
          tableOf(call, kind).remove(key)
}

/** Removes the pictures for which `isUnwanted` returns true, unless a group, an emoji or a creation uses them. */
export function deletePictures({ data }: Call, isUnwanted: (asset: P.Asset.Asset) => boolean) {
  const shown = [...data.groups.values().map(({ profile }) => profile), ...data.creations.values()]
  const emojis = data.emojis.values().map(({ kind }) => kind?.value.value)
  const kept = new Set([...shown.flatMap(thing => [thing?.picture?.value, thing?.cover?.value]), ...emojis])
  for (const asset of data.assets.values()) {
    if (!isUnwanted(asset) || kept.has(asset.uuid!.value)) continue
    data.assets.remove(asset.id!.value)
    data.pictures.remove(asset.uuid!.value)
  }
}
