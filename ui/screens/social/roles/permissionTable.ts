import * as P from '#protocol'
import { FLAG_OF_PERMISSION, questionOf } from '#client/model/group/permissions.ts'
import type { Role } from '#client/model/group/role.ts'
import { t } from '#ui/kit/i18n/i18n.ts'

export type PermissionKind = P.Permission.GroupPermission['is']
export interface PermissionEntry {
  kind: PermissionKind
  name: string
  description: string
  show: boolean
  /** Whether the role grants it. */
  value: boolean
}
export interface PermissionSection {
  name: string
  show: boolean
  permissions: PermissionEntry[]
}

type Verb = 'Audit' | 'Create' | 'Edit' | 'Remove' | 'Transfer' | 'View'
const of = <Noun extends string, V extends Verb>(noun: Noun, verbs: V[]) =>
  verbs.map(verb => `${noun}${verb}` as `${Noun}${V}`)
const all = <Noun extends string>(noun: Noun) => of(noun, ['Audit', 'Create', 'Edit', 'Transfer', 'View'])

/** What can be granted, in the order of the protocol's names; a term gives each section its own. */
const SECTIONS: [term: string, kinds: PermissionKind[]][] = [
  ['asset.plural', all('Asset')],
  ['catalog.plural', all('Catalog')],
  ['chat.single', of('ChatMessage', ['Create', 'Edit'])],
  ['experience.plural', all('Creation')],
  ['experienceList.plural', of('CreationList', ['Audit', 'Create', 'Edit', 'Transfer'])],
  ['document.plural', all('Document')],
  ['emoji.plural', all('Emoji')],
  ['gallery.plural', all('Gallery')],
  ['group.single', ['Audit', 'ProfileEdit']],
  ['kit.plural', all('Kit')],
  ['library.plural', all('Library')],
  ['member.plural', of('Member', ['Create', 'Edit', 'Remove'])],
  ['order.plural', all('Order')],
  ['post.plural', ['PostCreate', 'PostEdit', 'PostTagCreate', 'PostTagRemove', 'MessageCreate', 'MessageEdit']],
  ['product.plural', all('Product')],
  ['reactable.plural', all('Reactables')],
  ['role.plural', of('Role', ['Create', 'Edit'])],
  ['tag.plural', of('Tag', ['Create', 'Edit'])],
  ['task.plural', of('Task', ['Audit', 'Create', 'Edit', 'View'])],
  ['taskList.plural', all('TaskList')],
  ['variant.plural', all('Variant')],
  ['wallet.plural', all('Wallet')],
]

/** Texts of kinds that the rules below don't fit. */
const OWN_TEXTS: { [kind in PermissionKind]?: { name?: string; description: string } } = {
  Audit: { description: 'Can audit this group.' },
  ChatMessageCreate: { name: 'Send Chat Messages', description: "Can send messages in this group's chat." },
  ChatMessageEdit: { name: 'Edit Chat Messages', description: "Can edit messages in this group's chat." },
  MemberCreate: { description: 'Can invite new members to this group.' },
  MemberEdit: { description: 'Can modify the roles of members of this group.' },
  MemberRemove: { description: 'Can remove members from this group.' },
  MessageCreate: { name: 'Create Messages to Posts', description: "Can create messages in this group's posts." },
  MessageEdit: { name: 'Edit Messages to Posts', description: "Can edit messages on this group's posts." },
  PostTagCreate: { name: 'Add Tags to Posts', description: "Can add tags to this group's posts." },
  PostTagRemove: { name: 'Remove Tags from Posts', description: "Can remove tags from this group's posts." },
  ProfileEdit: { name: 'Edit Profile', description: "Can edit this group's profile." },
}

function entry(kind: PermissionKind, section: string, role: Role | null): PermissionEntry {
  const verb = /(Audit|Create|Edit|Remove|Transfer|View)$/.exec(kind)![0].toLowerCase()
  const own = OWN_TEXTS[kind]
  return {
    kind,
    name: own?.name ?? t(`actions.${verb}.item`, { item: section }),
    description: own?.description ?? t(`modules.groups.prompts.permissions.${verb}`, { item: section.toLowerCase() }),
    show: true,
    value: role?.[questionOf(FLAG_OF_PERMISSION[kind])]() ?? false,
  }
}

export const buildPermissionSections = (role: Role | null): PermissionSection[] =>
  SECTIONS.map(([term, kinds]) => {
    const name = t(`terms.${term}`)
    return { name, show: true, permissions: kinds.map(kind => entry(kind, name, role)) }
  })

const entriesOf = (sections: PermissionSection[]) => sections.flatMap(({ permissions }) => permissions)

export function setPermissionValue(sections: PermissionSection[], kind: PermissionKind, value: boolean) {
  const found = entriesOf(sections).find(permission => permission.kind === kind)
  if (found) found.value = value
}

/** Shows what the text occurs in: the names and descriptions of permissions, not those of sections. */
export function searchPermissions(sections: PermissionSection[], query: string) {
  const text = query.toLowerCase()
  for (const section of sections) {
    for (const permission of section.permissions)
      permission.show = `${permission.name}\n${permission.description}`.toLowerCase().includes(text)
    section.show = section.permissions.some(({ show }) => show)
  }
}

export const allPermissionsGranted = (sections: PermissionSection[]) => entriesOf(sections).every(({ value }) => value)

export const collectGrantedPermissions = (sections: PermissionSection[]) =>
  new P.Permission.GroupPermissionSet(
    entriesOf(sections)
      .filter(({ value }) => value)
      .map(({ kind }) => P.Permission.GroupPermission[kind]()),
  )

/** What is sent for the whole table. */
export const permissionsOf = (sections: PermissionSection[]) =>
  allPermissionsGranted(sections)
    ? P.Permission.GroupPermissions.All()
    : P.Permission.GroupPermissions.Random(collectGrantedPermissions(sections))
