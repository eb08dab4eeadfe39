import type * as P from '#protocol'
import { capitalize } from '../../util/text.ts'

export type PermissionKind = P.Permission.GroupPermission['is']
/** Verbs from which the texts of a permission are derived, with the name of its section. Others need own texts. */
export type PermissionVerb = 'audit' | 'create' | 'edit' | 'transfer' | 'view'
type Row =
  | { flag: `${PermissionVerb}${Capitalize<string>}`; section: string; name?: string; description?: string }
  | { flag: string; section: string; name: string; description: string }
  | { flag: string; section: null }

/**
 * All permissions, with the name of their flag in roles and their section in the table of a role. `section` is the key
 * of the term that names the section. Sections and permissions are shown in this order.
 */
const TABLE = {
  AssetAudit: { flag: 'auditAssets', section: 'asset.plural' },
  AssetCreate: { flag: 'createAssets', section: 'asset.plural' },
  AssetEdit: { flag: 'editAssets', section: 'asset.plural' },
  AssetTransfer: { flag: 'transferAssets', section: 'asset.plural' },
  AssetView: { flag: 'viewAssets', section: 'asset.plural' },
  CatalogAudit: { flag: 'auditCatalogs', section: 'catalog.plural' },
  CatalogCreate: { flag: 'createCatalogs', section: 'catalog.plural' },
  CatalogEdit: { flag: 'editCatalogs', section: 'catalog.plural' },
  CatalogTransfer: { flag: 'transferCatalogs', section: 'catalog.plural' },
  CatalogView: { flag: 'viewCatalogs', section: 'catalog.plural' },
  ChatMessageCreate: {
    flag: 'createChatMessages',
    section: 'chat.single',
    name: 'Send Chat Messages',
    description: "Can send messages in this group's chat.",
  },
  ChatMessageEdit: {
    flag: 'editChatMessages',
    section: 'chat.single',
    name: 'Edit Chat Messages',
    description: "Can edit messages in this group's chat.",
  },
  CreationAudit: { flag: 'auditExperiences', section: 'experience.plural' },
  CreationCreate: { flag: 'createExperiences', section: 'experience.plural' },
  CreationEdit: { flag: 'editExperiences', section: 'experience.plural' },
  CreationTransfer: { flag: 'transferExperiences', section: 'experience.plural' },
  CreationView: { flag: 'viewExperiences', section: 'experience.plural' },
  CreationListAudit: { flag: 'auditExperienceLists', section: 'experienceList.plural' },
  CreationListCreate: { flag: 'createExperienceLists', section: 'experienceList.plural' },
  CreationListEdit: { flag: 'editExperienceLists', section: 'experienceList.plural' },
  CreationListTransfer: { flag: 'transferExperienceLists', section: 'experienceList.plural' },
  DocumentAudit: { flag: 'auditDocuments', section: 'document.plural' },
  DocumentCreate: { flag: 'createDocuments', section: 'document.plural' },
  DocumentEdit: { flag: 'editDocuments', section: 'document.plural' },
  DocumentTransfer: { flag: 'transferDocuments', section: 'document.plural' },
  DocumentView: { flag: 'viewDocuments', section: 'document.plural' },
  EmojiAudit: { flag: 'auditEmojis', section: 'emoji.plural' },
  EmojiCreate: { flag: 'createEmojis', section: 'emoji.plural' },
  EmojiEdit: { flag: 'editEmojis', section: 'emoji.plural' },
  EmojiTransfer: { flag: 'transferEmojis', section: 'emoji.plural' },
  EmojiView: { flag: 'viewEmojis', section: 'emoji.plural' },
  GalleryAudit: { flag: 'auditGalleries', section: 'gallery.plural' },
  GalleryCreate: { flag: 'createGalleries', section: 'gallery.plural' },
  GalleryEdit: { flag: 'editGalleries', section: 'gallery.plural' },
  GalleryTransfer: { flag: 'transferGalleries', section: 'gallery.plural' },
  GalleryView: { flag: 'viewGalleries', section: 'gallery.plural' },
  Audit: { flag: 'auditGroup', section: 'group.single', description: 'Can audit this group.' },
  ProfileEdit: {
    flag: 'editProfile',
    section: 'group.single',
    name: 'Edit Profile',
    description: "Can edit this group's profile.",
  },
  KitAudit: { flag: 'auditKits', section: 'kit.plural' },
  KitCreate: { flag: 'createKits', section: 'kit.plural' },
  KitEdit: { flag: 'editKits', section: 'kit.plural' },
  KitTransfer: { flag: 'transferKits', section: 'kit.plural' },
  KitView: { flag: 'viewKits', section: 'kit.plural' },
  LibraryAudit: { flag: 'auditLibraries', section: 'library.plural' },
  LibraryCreate: { flag: 'createLibraries', section: 'library.plural' },
  LibraryEdit: { flag: 'editLibraries', section: 'library.plural' },
  LibraryTransfer: { flag: 'transferLibraries', section: 'library.plural' },
  LibraryView: { flag: 'viewLibraries', section: 'library.plural' },
  MemberCreate: {
    flag: 'createMembers',
    section: 'member.plural',
    description: 'Can invite new members to this group.',
  },
  MemberEdit: {
    flag: 'editMembers',
    section: 'member.plural',
    description: 'Can modify the roles of members of this group.',
  },
  MemberRemove: {
    flag: 'removeMembers',
    section: 'member.plural',
    name: 'Remove Members',
    description: 'Can remove members from this group.',
  },
  OrderAudit: { flag: 'auditOrders', section: 'order.plural' },
  OrderCreate: { flag: 'createOrders', section: 'order.plural' },
  OrderEdit: { flag: 'editOrders', section: 'order.plural' },
  OrderTransfer: { flag: 'transferOrders', section: 'order.plural' },
  OrderView: { flag: 'viewOrders', section: 'order.plural' },
  PostCreate: { flag: 'createPosts', section: 'post.plural' },
  PostEdit: { flag: 'editPosts', section: 'post.plural' },
  PostTagCreate: {
    flag: 'addTagsToPosts',
    section: 'post.plural',
    name: 'Add Tags to Posts',
    description: "Can add tags to this group's posts.",
  },
  PostTagRemove: {
    flag: 'removeTagsFromPosts',
    section: 'post.plural',
    name: 'Remove Tags from Posts',
    description: "Can remove tags from this group's posts.",
  },
  MessageCreate: {
    flag: 'createPostMessages',
    section: 'post.plural',
    name: 'Create Messages to Posts',
    description: "Can create messages in this group's posts.",
  },
  MessageEdit: {
    flag: 'editPostMessages',
    section: 'post.plural',
    name: 'Edit Messages to Posts',
    description: "Can edit messages on this group's posts.",
  },
  ProductAudit: { flag: 'auditProducts', section: 'product.plural' },
  ProductCreate: { flag: 'createProducts', section: 'product.plural' },
  ProductEdit: { flag: 'editProducts', section: 'product.plural' },
  ProductTransfer: { flag: 'transferProducts', section: 'product.plural' },
  ProductView: { flag: 'viewProducts', section: 'product.plural' },
  ReactablesAudit: { flag: 'auditReactables', section: 'reactable.plural' },
  ReactablesCreate: { flag: 'createReactables', section: 'reactable.plural' },
  ReactablesEdit: { flag: 'editReactables', section: 'reactable.plural' },
  ReactablesTransfer: { flag: 'transferReactables', section: 'reactable.plural' },
  ReactablesView: { flag: 'viewReactables', section: 'reactable.plural' },
  RoleCreate: { flag: 'createRoles', section: 'role.plural' },
  RoleEdit: { flag: 'editRoles', section: 'role.plural' },
  TagCreate: { flag: 'createTags', section: 'tag.plural' },
  TagEdit: { flag: 'editTags', section: 'tag.plural' },
  TaskAudit: { flag: 'auditTasks', section: 'task.plural' },
  TaskCreate: { flag: 'createTasks', section: 'task.plural' },
  TaskEdit: { flag: 'editTasks', section: 'task.plural' },
  TaskView: { flag: 'viewTasks', section: 'task.plural' },
  TaskListAudit: { flag: 'auditTaskLists', section: 'taskList.plural' },
  TaskListCreate: { flag: 'createTaskLists', section: 'taskList.plural' },
  TaskListEdit: { flag: 'editTaskLists', section: 'taskList.plural' },
  TaskListTransfer: { flag: 'transferTaskLists', section: 'taskList.plural' },
  TaskListView: { flag: 'viewTaskLists', section: 'taskList.plural' },
  VariantAudit: { flag: 'auditVariants', section: 'variant.plural' },
  VariantCreate: { flag: 'createVariants', section: 'variant.plural' },
  VariantEdit: { flag: 'editVariants', section: 'variant.plural' },
  VariantTransfer: { flag: 'transferVariants', section: 'variant.plural' },
  VariantView: { flag: 'viewVariants', section: 'variant.plural' },
  WalletAudit: { flag: 'auditWallets', section: 'wallet.plural' },
  WalletCreate: { flag: 'createWallets', section: 'wallet.plural' },
  WalletEdit: { flag: 'editWallets', section: 'wallet.plural' },
  WalletTransfer: { flag: 'transferWallets', section: 'wallet.plural' },
  WalletView: { flag: 'viewWallets', section: 'wallet.plural' },
  // The product doesn't use these permissions yet. Tables don't show them, but roles keep them.
  ReactionCreate: { flag: 'createReactions', section: null },
  ReactionRemove: { flag: 'removeReactions', section: null },
  NotebookCreate: { flag: 'createNotebooks', section: null },
  NotebookEdit: { flag: 'editNotebooks', section: null },
  NotebookRemove: { flag: 'removeNotebooks', section: null },
  TagListAudit: { flag: 'auditTagLists', section: null },
  TagListCreate: { flag: 'createTagLists', section: null },
  TagListEdit: { flag: 'editTagLists', section: null },
} as const satisfies Record<PermissionKind, Row>
type Rows = (typeof TABLE)[keyof typeof TABLE]

/** Flags without a permission of their own. They are set only in a role with all permissions. */
const FLAGS_WITHOUT_PERMISSION = [
  'viewExperienceLists',
  'auditTags',
  'transferTags',
  'viewTags',
  'transferTagLists',
  'viewTagLists',
] as const

export type PermissionFlag = Rows['flag'] | (typeof FLAGS_WITHOUT_PERMISSION)[number]
type PermissionSectionTerm = NonNullable<Rows['section']>
interface Permission {
  flag: PermissionFlag
  section: PermissionSectionTerm | null
  name?: string
  description?: string
}

export const PERMISSIONS: Record<PermissionKind, Permission> = TABLE
export const PERMISSION_KINDS = Object.keys(TABLE) as PermissionKind[]
export const PERMISSION_FLAGS = [...PERMISSION_KINDS.map(kind => PERMISSIONS[kind].flag), ...FLAGS_WITHOUT_PERMISSION]

/** Names of the methods that check a permission, such as `canEditProfile`. There is one for each flag. */
export type PermissionCheckName = `can${Capitalize<PermissionFlag>}`
export type PermissionChecks<Arguments extends unknown[]> = Record<
  PermissionCheckName,
  (...about: Arguments) => boolean
>
export const permissionCheckName = (flag: PermissionFlag) => `can${capitalize(flag)}` as PermissionCheckName
