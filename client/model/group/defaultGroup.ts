import type * as P from '#protocol'
import { unbuilt } from '../../unbuilt.ts'

type PermissionKind = P.Permission.GroupPermission['is']
export const DEFAULT_VIEW_PERMISSIONS: PermissionKind[] = [
  'AssetView',
  'CatalogView',
  'CreationView',
  'DocumentView',
  'EmojiView',
  'GalleryView',
  'KitView',
  'LibraryView',
  'OrderView',
  'ProductView',
  'ReactablesView',
  'TaskListView',
  'TaskView',
  'VariantView',
  'WalletView',
]

/** The record of a new group: its creator as the owner, and three roles to begin with. */
export function buildDefaultGroup(
  _accountId: P.Id.AccountId,
  _name: string,
  _description: string,
  _visibility: P.Common.Visibility,
): P.Group.Group {
  return unbuilt()
}
