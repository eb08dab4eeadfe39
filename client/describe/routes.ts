import type { Owner } from '../model/owner.ts'
import { unbuilt } from '../unbuilt.ts'
import type { DescribedRoute } from './description.ts'

/** The page of an account or of a group, after who owns what it shows. */
export const creatingEntityRoute: (
  owner: Owner | null | undefined,
  accountRouteName: string,
  groupRouteName: string,
  params?: Record<string, string>,
) => DescribedRoute | undefined = unbuilt

export const withMessageQuery: (route: DescribedRoute | undefined, messageId: number) => DescribedRoute | undefined =
  unbuilt
