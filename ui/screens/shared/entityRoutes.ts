import { isGroup, type Owner } from '#client/model/owner.ts'

/** Sections that both accounts and groups have, as named in their routes after `account:` and `group:`. */
type EntitySection =
  | 'library'
  | 'marketplace:home'
  | 'marketplace:experiences'
  | 'notifications'
  | 'notifications:preferences'

/** Returns the route to a section of an account or a group. */
export const entityRoute = (entity: Owner, section: EntitySection) =>
  isGroup(entity) ? { name: `group:${section}`, params: { group: String(entity.id) } } : { name: `account:${section}` }

export const libraryRoute = (entity: Owner) => entityRoute(entity, 'library')
export const marketplaceRoute = (entity: Owner) => entityRoute(entity, 'marketplace:home')
export const marketplaceExperiencesRoute = (entity: Owner) => entityRoute(entity, 'marketplace:experiences')
