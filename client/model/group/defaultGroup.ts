import * as P from '#protocol'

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

const POSTER_PERMISSIONS: PermissionKind[] = [
  ...DEFAULT_VIEW_PERMISSIONS,
  'ChatMessageCreate',
  'PostCreate',
  'PostTagCreate',
  'PostTagRemove',
  'TagCreate',
  'TagEdit',
]

/** Builds the record of a new group, with its creator as the owner and three default roles. */
export function buildDefaultGroup(
  accountId: P.Id.AccountId,
  name: string,
  description: string,
  visibility: P.Common.Visibility,
): P.Group.Group {
  const owner = new P.Group.Member({ roleId: new P.Id.RoleId(0), state: P.Group.MemberState.Active() })
  return new P.Group.Group({
    members: new P.Group.Members([[accountId, owner]]),
    profile: new P.Group.Profile({
      description: new P.Common.Description(description),
      name: new P.Common.Name(name),
      visibility,
    }),
    roles: new P.Group.Roles([
      role(0, 'Owner', P.Permission.GroupPermissions.All()),
      role(1, 'Poster', permissionSet(POSTER_PERMISSIONS)),
      role(2, 'Reader', permissionSet(DEFAULT_VIEW_PERMISSIONS)),
    ]),
  })
}

const role = (id: number, name: string, permissions: P.Permission.GroupPermissions) =>
  [new P.Id.RoleId(id), new P.Group.Role({ name: new P.Common.Name(name), permissions })] as const

const permissionSet = (kinds: PermissionKind[]) =>
  P.Permission.GroupPermissions.Random(
    new P.Permission.GroupPermissionSet(kinds.map(kind => P.Permission.GroupPermission[kind]())),
  )
