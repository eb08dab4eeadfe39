import type { LocationQueryRaw } from 'vue-router'
import { EventHeading, type HeadingKey } from './headings.ts'

export interface DescribedRoute {
  name: string
  params?: Record<string, string>
  query?: LocationQueryRaw
}

/** What happened, in words. */
export interface EventDescription {
  heading: string
  /** One sentence. */
  body: string
  /** Where it can be seen. */
  route?: DescribedRoute
}
/** At once, or when the names in it are known. */
export type Described = EventDescription | Promise<EventDescription>

export const describe = (heading: HeadingKey, body: string, route?: DescribedRoute): EventDescription => ({
  heading: EventHeading[heading],
  body,
  ...(route && { route }),
})

/** For events that lack what their description needs, and for kinds that are not described. */
export const LACKING_DATA_DESCRIPTION = describe('Error', 'This event is lacking expected data.')
export const undescribed = () => LACKING_DATA_DESCRIPTION
