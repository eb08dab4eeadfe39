import * as P from '#protocol'
import { stamp } from '../calls/events.ts'
import type { Call } from '../calls/handler.ts'
import { fieldOf, setField } from '../calls/setField.ts'
import { refuse } from '../refusal.ts'
import { checkTexts } from '../texts.ts'
import { isPublic, isVisible } from './find.ts'
import { type ChangeOf, type Creatable, type EventOf, type Kind, kinds, type RecordOf, tableOf } from './kinds.ts'
import { changeOwnerRecord, requireOwnerPermission, sendToOwner } from './owners.ts'

type Rules = { start?: (entity: Creatable) => void; check?: (entity: Creatable, call: Call) => void }

/**
 * Changes that only the server may make to existing entities: coins and licenses change with orders, and the owner
 * stays the same.
 */
const SERVER_ONLY_CHANGES = ['Attachments', 'Coins', 'Create', 'Creator', 'Licenses']

/** Creates or changes an entity on request of its owner. */
export function change<K extends Kind>(call: Call, kind: K, id: number, wanted?: ChangeOf<K>): EventOf<K> {
  if (!wanted) throw refuse.usage('The change is missing')
  checkTexts(wanted)
  const { is, value } = wanted
  if (id === 0 && is === 'Create') {
    requireOwnerPermission(call, (value as Creatable).creator, `${kind}Create`)
    return create(call, kind, wanted)
  }
  if (SERVER_ONLY_CHANGES.includes(is)) throw refuse.usage(`Clients can't change ${is}`)
  const entity = tableOf(call, kind).get(id)
  if (!entity || !isVisible(call, kind, entity)) throw refuse.notFound('No such entity')
  requireOwnerPermission(call, entity.creator, `${kind}Edit`)
  apply(entity, wanted)
  ;(kinds[kind] as Rules).check?.(entity, call)
  return save(call, kind, entity as RecordOf<K>, wanted)
}

/** Stores the entity of a `Create` change, with the fields that only the server may set. */
export function create<K extends Kind>(call: Call, kind: K, change: ChangeOf<K>): EventOf<K> {
  const entity = change.value as Creatable
  const id = call.data.nextId(kind)
  const rules = kinds[kind] as Rules
  entity.id = new kinds[kind].Id(id)
  entity.created = call.now
  entity.attachments = undefined
  rules.start?.(entity)
  rules.check?.(entity, call)

  const ids = `${kind}Ids` as const
  const inserted = P.Common.EntryChange.Insert(new P.Data.ValueId(id))
  changeOwnerRecord(call, entity.creator!, owner => {
    updateIdSet((owner.creatables ??= new P.Creatable.Creatables()), ids, inserted)
    if (kind === 'Library') owner.libraryId = new P.Id.LibraryId(id)
  })
  const event = save(call, kind, entity as RecordOf<K>, change)
  sendToOwner(
    call,
    entity.creator!,
    ['Creatables', P.Creatable.CreatablesChange[ids](inserted)],
    viewRight(kind, entity),
  )
  return event
}

/** Stores a changed entity and sends the event to its owner. Returns the event, which is also the response. */
export function save<K extends Kind>(call: Call, kind: K, entity: RecordOf<K>, change: ChangeOf<K>): EventOf<K> {
  const { id, creator } = entity as Creatable
  tableOf(call, kind).put(id!.value, entity)
  const about = { creator, [`${fieldOf(kind)}Id`]: id, ...stamp(call) }
  const event = new kinds[kind].Event({ ...about, change: change as never })
  sendToOwner(
    call,
    creator!,
    /** The owner's client gets its new library from the response and refuses to create it a second time. */
    kind === 'Library' && change.is === 'Create'
      ? ['Library', new P.Commerce.LibraryEvent(about)]
      : ['Creatable', new P.Creatable.CreatableEvent(P.Creatable.CreatableEvent.TorvelKind[kind], event)],
    viewRight(kind, entity),
  )
  return event as EventOf<K>
}

/** Returns the permission that members of the owning group need to get events about an entity. */
const viewRight = (kind: Kind, entity: Creatable) => (isPublic(entity) ? undefined : (`${kind}View` as const))

/** Applies a change to the field with its name: sets a new value, or adds or removes one ID in a set. */
function apply(entity: Creatable, change: { is: string; value: unknown }) {
  if (change.value instanceof P.Common.EntryChange) updateIdSet(entity, change.is as IdsName, change.value)
  else setField(entity, change)
}

function updateIdSet(record: object, name: IdsName, change: P.Common.EntryChange) {
  const sets = record as Record<string, P.TorvelRuntime.TorvelSet<P.Data.ValueId>>
  const ids = (sets[fieldOf(name)] ??= new P.Id[name]())
  ids.delete(change.value)
  if (change.IsOfKind('Insert')) ids.add(change.value)
}
type IdsName = `${Kind}Ids`
