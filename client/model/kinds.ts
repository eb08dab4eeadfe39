import type * as P from '#protocol'
import { uncapitalize } from '../util/text.ts'

/**
 * What accounts and groups create and this client shows: for each kind of event its section of notifications and the
 * name under which the client knows it. Kinds without them are ignored everywhere.
 */
const KINDS = {
  Asset: ['Assets', 'asset'],
  Catalog: ['Catalogs', 'catalog'],
  Creation: ['Creations', 'experience'],
  CreationList: ['CreationLists', 'experienceList'],
  Emoji: ['Emojis', 'emoji'],
  Gallery: ['Galleries', 'gallery'],
  Library: ['Libraries', 'library'],
  Order: ['Orders', 'order'],
  Product: ['Products', 'product'],
  Reactables: ['Reactables', 'reactables'],
  Wallet: ['Wallets', 'wallet'],
  Document: null,
  Kit: null,
  Notebook: null,
  TagList: null,
  TaskList: null,
} as const satisfies Record<P.Creatable.CreatableEvent['is'], readonly [section: string, name: string] | null>

type Table = typeof KINDS
type Kinds = { [K in keyof Table as Table[K] extends null ? never : K]: NonNullable<Table[K]> }
export type CreatableKind = keyof Kinds
export type CreatableSection = Kinds[CreatableKind][0]
/** The plural under which ids are indexed, such as `creationLists`. */
export type CreatableIndex = Uncapitalize<CreatableSection>
/** Names the route parameter, and with `Ids` behind it the set of an owner. */
type CreatableName = Kinds[CreatableKind][1]

interface CreatableRow {
  kind: CreatableKind
  section: CreatableSection
  index: CreatableIndex
  routeParam: CreatableName
  /** Where an event has its id. */
  idField: `${Uncapitalize<CreatableKind>}Id`
  /** The kind of a change of an owner's creatables. */
  idsKind: `${CreatableKind}Ids`
}

export const CREATABLE_KINDS = Object.entries(KINDS).flatMap(([kind, names]) => {
  if (!names) return []
  const [section, routeParam] = names
  const index = uncapitalize(section)
  return { kind, section, index, routeParam, idField: `${uncapitalize(kind)}Id`, idsKind: `${kind}Ids` }
}) as CreatableRow[]

type EventOf<K extends CreatableKind> = P.Creatable.CreatableEvent extends { Match(on: infer On): unknown }
  ? K extends keyof On
    ? On[K] extends (event: infer E) => unknown
      ? E
      : never
    : never
  : never
export type CreatableChange<K extends CreatableKind = CreatableKind> = NonNullable<EventOf<K>['change']>

/** The row, the id and the change of an event; null for kinds that are not shown. */
export function readCreatableEvent(event: P.Creatable.CreatableEvent) {
  const row = CREATABLE_KINDS.find(({ kind }) => kind === event.is)
  if (!row) return null
  const value = event.value as { change?: CreatableChange } & { [F in CreatableRow['idField']]?: { value: number } }
  return { row, id: value[row.idField]?.value ?? null, change: value.change ?? null }
}

/** The row and the id of what entered or left an owner's creatables; null for kinds that are not shown. */
export function readCreatablesChange(change: P.Creatable.CreatablesChange) {
  const row = CREATABLE_KINDS.find(({ idsKind }) => idsKind === change.is)
  return row ? { row, id: change.value.value.value, entry: change.value } : null
}
