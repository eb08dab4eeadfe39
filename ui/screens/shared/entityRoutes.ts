import { isGroup, type Owner } from '#client/model/owner.ts'

/** The sections that accounts and groups both have, by what their routes are called after `account:` and `group:`. */
type EntitySection =
  | 'library'
  | 'marketplace:home'
  | 'marketplace:experiences'
  | 'notifications'
  | 'notifications:preferences'

/** A section's page, of an account or of a group. */
export const entityRoute = (entity: Owner, section: EntitySection) =>
  isGroup(entity) ? { name: `group:${section}`, params: { group: String(entity.id) } } : { name: `account:${section}` }

export const libraryRoute = (entity: Owner) => entityRoute(entity, 'library')
export const marketplaceRoute = (entity: Owner) => entityRoute(entity, 'marketplace:home')
export const marketplaceExperiencesRoute = (entity: Owner) => entityRoute(entity, 'marketplace:experiences')
