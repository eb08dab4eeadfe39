import * as P from '#protocol'
import { stamp } from '../calls/events.ts'
import type { Call } from '../calls/handler.ts'
import { fieldOf, setField } from '../calls/setField.ts'
import { refuse } from '../refusal.ts'
import { checkTexts } from '../texts.ts'
import { isPublic, isVisible } from './find.ts'
import { type ChangeOf, type Creatable, type EventOf, type Kind, kinds, type RecordOf, tableOf } from './kinds.ts'
import { changeOwner, demandToActFor, tellOwner } from './owners.ts'

type Rules = { start?: (entity: Creatable) => void; check?: (entity: Creatable, call: Call) => void }

/** Only the server makes these of what exists: coins and licenses move with orders, and nothing changes hands. */
const SERVERS_OWN = ['Attachments', 'Coins', 'Create', 'Creator', 'Licenses']

/** Creates or changes an entity as its owner asks. */
export function change<K extends Kind>(call: Call, kind: K, id: number, wanted?: ChangeOf<K>): EventOf<K> {
  if (!wanted) throw refuse.usage('Nothing to change')
  checkTexts(wanted)
  const { is, value } = wanted
  if (id === 0 && is === 'Create') {
    demandToActFor(call, (value as Creatable).creator, `${kind}Create`)
    return create(call, kind, wanted)
  }
  if (SERVERS_OWN.includes(is)) throw refuse.usage(`${is} isn't for clients to change`)
  const entity = tableOf(call, kind).get(id)
  if (!entity || !isVisible(call, kind, entity)) throw refuse.notFound('No such entity')
  demandToActFor(call, entity.creator, `${kind}Edit`)
  apply(entity, wanted)
  ;(kinds[kind] as Rules).check?.(entity, call)
  return save(call, kind, entity as RecordOf<K>, wanted)
}

/** Stores the entity that a change of kind `Create` carries, with all that only the server may say of it. */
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
  changeOwner(call, entity.creator!, owner => {
    insertInto((owner.creatables ??= new P.Creatable.Creatables()), ids, inserted)
    if (kind === 'Library') owner.libraryId = new P.Id.LibraryId(id)
  })
  const event = save(call, kind, entity as RecordOf<K>, change)
  tellOwner(call, entity.creator!, ['Creatables', P.Creatable.CreatablesChange[ids](inserted)], viewRight(kind, entity))
  return event
}

/** Keeps an entity as it now is and tells its owner of the change; the event is also the reply. */
export function save<K extends Kind>(call: Call, kind: K, entity: RecordOf<K>, change: ChangeOf<K>): EventOf<K> {
  const { id, creator } = entity as Creatable
  tableOf(call, kind).put(id!.value, entity)
  const about = { creator, [`${fieldOf(kind)}Id`]: id, ...stamp(call) }
  const event = new kinds[kind].Event({ ...about, change: change as never })
  tellOwner(
    call,
    creator!,
    /** The owner's client has its new library from the reply and refuses to create it again. */
    kind === 'Library' && change.is === 'Create'
      ? ['Library', new P.Commerce.LibraryEvent(about)]
      : ['Creatable', new P.Creatable.CreatableEvent(P.Creatable.CreatableEvent.TorvelKind[kind], event)],
    viewRight(kind, entity),
  )
  return event as EventOf<K>
}

/** What a member of the owning group needs to hear of it. */
const viewRight = (kind: Kind, entity: Creatable) => (isPublic(entity) ? undefined : (`${kind}View` as const))

/** A change carries the new value of the field with its name, or changes one id in that set. */
function apply(entity: Creatable, change: { is: string; value: unknown }) {
  if (change.value instanceof P.Common.EntryChange) insertInto(entity, change.is as IdsName, change.value)
  else setField(entity, change)
}

function insertInto(record: object, name: IdsName, change: P.Common.EntryChange) {
  const sets = record as Record<string, P.TorvelRuntime.TorvelSet<P.Data.ValueId>>
  const ids = (sets[fieldOf(name)] ??= new P.Id[name]())
  ids.delete(change.value)
  if (change.IsOfKind('Insert')) ids.add(change.value)
}
type IdsName = `${Kind}Ids`
