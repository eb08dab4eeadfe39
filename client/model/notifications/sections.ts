import { ArrayMap } from '../../containers/arrayMap.ts'
import { CREATABLE_KINDS, type CreatableSection } from '../creatableKinds.ts'

export type KeyedSection = CreatableSection | 'Groups' | 'Members' | 'Plays' | 'Roles'
export type PlainSection = 'Chat' | 'Profile'
/** IDs of the notifications in each section of the navigation. In most sections, they are keyed by entity ID. */
export type NotificationSections = Record<KeyedSection, ArrayMap<number, number>> & Record<PlainSection, number[]>

const KEYED: KeyedSection[] = [...CREATABLE_KINDS.map(({ section }) => section), 'Groups', 'Members', 'Plays', 'Roles']

export function emptyNotificationSections(): NotificationSections {
  const keyed = KEYED.map(section => [section, new ArrayMap()])
  return { ...Object.fromEntries(keyed), Chat: [], Profile: [] }
}
