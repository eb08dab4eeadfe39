import type * as P from '#protocol'
import { capitalize } from '../../util/text.ts'

const VERBS = ['Audit', 'Create', 'Edit', 'Transfer', 'View'] as const
type Verb = (typeof VERBS)[number]

/** For each noun of the protocol the flags' noun, and the verbs whose flag no permission sets. */
const ENTITIES = {
  Asset: ['Assets'],
  Catalog: ['Catalogs'],
  Creation: ['Experiences'],
  CreationList: ['ExperienceLists', 'View'],
  Document: ['Documents'],
  Emoji: ['Emojis'],
  Gallery: ['Galleries'],
  Kit: ['Kits'],
  Library: ['Libraries'],
  Order: ['Orders'],
  Product: ['Products'],
  Reactables: ['Reactables'],
  Task: ['Tasks'],
  TaskList: ['TaskLists'],
  Variant: ['Variants'],
  Wallet: ['Wallets'],
  Tag: ['Tags', 'Audit', 'Transfer', 'View'],
  TagList: ['TagLists', 'Transfer', 'View'],
} as const

/** Permissions with flags of their own. */
const OTHERS = {
  Audit: 'auditGroup',
  ChatMessageCreate: 'createChatMessages',
  ChatMessageEdit: 'editChatMessages',
  MemberCreate: 'createMembers',
  MemberEdit: 'editMembers',
  MemberRemove: 'removeMembers',
  PostCreate: 'createPosts',
  PostEdit: 'editPosts',
  PostTagCreate: 'addTagsToPosts',
  PostTagRemove: 'removeTagsFromPosts',
  ProfileEdit: 'editProfile',
  ReactionCreate: 'createReactions',
  ReactionRemove: 'removeReactions',
  MessageCreate: 'createPostMessages',
  MessageEdit: 'editPostMessages',
  RoleCreate: 'createRoles',
  RoleEdit: 'editRoles',
  NotebookCreate: 'createNotebooks',
  NotebookEdit: 'editNotebooks',
  NotebookRemove: 'removeNotebooks',
} as const

type Noun = (typeof ENTITIES)[keyof typeof ENTITIES][0]
type PermissionFlag = Exclude<`${Lowercase<Verb>}${Noun}`, 'transferTasks'> | (typeof OTHERS)[keyof typeof OTHERS]
type PermissionKind = P.Permission.GroupPermission['is']

export const PERMISSION_FLAGS: PermissionFlag[] = Object.values(OTHERS)
export const FLAG_OF_PERMISSION = { ...OTHERS } as Record<PermissionKind, PermissionFlag>

for (const [kind, [noun, ...withoutPermission]] of Object.entries(ENTITIES) as [string, readonly string[]][])
  for (const verb of VERBS) {
    if (kind === 'Task' && verb === 'Transfer') continue
    const flag = `${verb.toLowerCase()}${noun}` as PermissionFlag
    PERMISSION_FLAGS.push(flag)
    if (!withoutPermission.includes(verb)) FLAG_OF_PERMISSION[`${kind}${verb}` as PermissionKind] = flag
  }

/** What roles and members are asked: `canEditProfile` and one more for each flag. */
export type Question = `can${Capitalize<PermissionFlag>}`
export type Questions<Arguments extends unknown[]> = Record<Question, (...about: Arguments) => boolean>
export const questionOf = (flag: PermissionFlag) => `can${capitalize(flag)}` as Question

/** What a role allows: one flag each, readable and writable by its name. */
export interface RolePermissions extends Record<PermissionFlag, boolean> {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the flags come from the table
export class RolePermissions {
  granted = new Set<PermissionFlag>()
  constructor(permissions?: P.Permission.GroupPermissions) {
    if (permissions) this.update(permissions)
  }
  get numberOfPermissions() {
    return this.granted.size
  }
  setAll(value: boolean) {
    this.granted = new Set(value ? PERMISSION_FLAGS : [])
  }
  /** The new permissions replace the old ones. */
  update(permissions: P.Permission.GroupPermissions) {
    this.setAll(permissions.IsOfKind('All'))
    if (permissions.IsOfKind('Random')) for (const kind of permissions.value) this.updatePermission(kind)
  }
  updatePermission(kind: P.Permission.GroupPermission) {
    this.granted.add(FLAG_OF_PERMISSION[kind.is])
  }
}

for (const flag of PERMISSION_FLAGS)
  Object.defineProperty(RolePermissions.prototype, flag, {
    get(this: RolePermissions) {
      return this.granted.has(flag)
    },
    set(this: RolePermissions, value: boolean) {
      if (value) this.granted.add(flag)
      else this.granted.delete(flag)
    },
  })
