import type * as P from '#protocol'
import type { Owner } from '../model/owner.ts'
import { unbuilt } from '../unbuilt.ts'
import type { EventDescription } from './description.ts'

export const describeCreatableChange: (
  event: P.Creatable.CreatableEvent,
  owner?: Owner | null,
) => Promise<EventDescription> = unbuilt
export const describeCreatablesChange: (
  change: P.Creatable.CreatablesChange,
  owner?: Owner | null,
) => Promise<EventDescription> = unbuilt
