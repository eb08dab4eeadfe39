import type * as P from '#protocol'
import { uncapitalize } from '../util/text.ts'

/**
 * The kinds of entities that accounts and groups can create, keyed by the kind of their events. Each has a section for
 * its notifications and a name in the client. The client ignores kinds with null.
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
/** Name of the notification index for a kind, such as `creationLists`. */
export type CreatableIndex = Uncapitalize<CreatableSection>
/** Name of the route parameter. With the suffix `Ids`, it is the name of the owner's ID set. */
type CreatableName = Kinds[CreatableKind][1]

interface CreatableRow {
  kind: CreatableKind
  section: CreatableSection
  index: CreatableIndex
  routeParam: CreatableName
  /** The field of an event that contains the entity's ID. */
  idField: `${Uncapitalize<CreatableKind>}Id`
  /** The kind of change that adds such an entity to its owner or removes it. */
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

/** Returns the table row, the entity's ID and the change of an event, or null for ignored kinds. */
export function readCreatableEvent(event: P.Creatable.CreatableEvent) {
  const row = CREATABLE_KINDS.find(({ kind }) => kind === event.is)
  if (!row) return null
  const value = event.value as { change?: CreatableChange } & { [F in CreatableRow['idField']]?: { value: number } }
  return { row, id: value[row.idField]?.value ?? null, change: value.change ?? null }
}

/** Returns the table row and the ID of an entity that its owner gained or lost, or null for ignored kinds. */
export function readCreatablesChange(change: P.Creatable.CreatablesChange) {
  const row = CREATABLE_KINDS.find(({ idsKind }) => idsKind === change.is)
  return row ? { row, id: change.value.value.value, entry: change.value } : null
}
