import type * as P from '#protocol'
import { unbuilt } from '../unbuilt.ts'
import type { EventDescription } from './description.ts'

export const describeEvent: (event: P.Aggregate.BootEvent) => Promise<EventDescription> = unbuilt
