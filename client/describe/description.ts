import type { LocationQueryRaw } from 'vue-router'
import { EventHeading, type HeadingKey } from './headings.ts'

export interface DescribedRoute {
  name: string
  params?: Record<string, string>
  query?: LocationQueryRaw
}

/** A readable description of an event. */
export interface EventDescription {
  heading: string
  /** One sentence. */
  body: string
  /** The page that shows the change. */
  route?: DescribedRoute
}
/** A description, or a promise of it while names are being resolved. */
export type Described = EventDescription | Promise<EventDescription>

export const describe = (heading: HeadingKey, body: string, route?: DescribedRoute): EventDescription => ({
  heading: EventHeading[heading],
  body,
  ...(route && { route }),
})

/** The description of events that lack required data, and of kinds that have no description. */
export const LACKING_DATA_DESCRIPTION = describe('Error', 'This event is lacking expected data.')
export const undescribed = () => LACKING_DATA_DESCRIPTION
