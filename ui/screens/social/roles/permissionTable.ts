import * as P from '#protocol'
import {
  PERMISSION_KINDS,
  PERMISSIONS,
  type PermissionKind,
  type PermissionVerb,
} from '#client/model/group/permissions.ts'
import type { Role } from '#client/model/group/role.ts'
import { t } from '#ui/kit/i18n/i18n.ts'

export interface PermissionEntry {
  kind: PermissionKind
  name: string
  description: string
  show: boolean
  /** Whether the role has this permission. */
  value: boolean
}
export interface PermissionSection {
  name: string
  show: boolean
  permissions: PermissionEntry[]
}

function entry(kind: PermissionKind, section: string, role: Role | null): PermissionEntry {
  const { flag, ...own } = PERMISSIONS[kind]
  const [verb] = /^[a-z]+/.exec(flag) as unknown as [PermissionVerb]
  return {
    kind,
    name: own.name ?? t(`actions.${verb}.item`, { item: section }),
    description: own.description ?? t(`modules.groups.prompts.permissions.${verb}`, { item: section.toLowerCase() }),
    show: true,
    value: role?.permissions[flag] ?? false,
  }
}

export function buildPermissionSections(role: Role | null): PermissionSection[] {
  const terms = new Set(PERMISSION_KINDS.map(kind => PERMISSIONS[kind].section).filter(term => term !== null))
  return [...terms].map(term => {
    const name = t(`terms.${term}`)
    const kinds = PERMISSION_KINDS.filter(kind => PERMISSIONS[kind].section === term)
    return { name, show: true, permissions: kinds.map(kind => entry(kind, name, role)) }
  })
}

const entriesOf = (sections: PermissionSection[]) => sections.flatMap(({ permissions }) => permissions)

export function setPermissionValue(sections: PermissionSection[], kind: PermissionKind, value: boolean) {
  const found = entriesOf(sections).find(permission => permission.kind === kind)
  if (found) found.value = value
}

/** Shows the permissions whose name or description contains the query. Ignores the names of sections. */
export function searchPermissions(sections: PermissionSection[], query: string) {
  const text = query.toLowerCase()
  for (const section of sections) {
    for (const permission of section.permissions)
      permission.show = `${permission.name}\n${permission.description}`.toLowerCase().includes(text)
    section.show = section.permissions.some(({ show }) => show)
  }
}

export const allPermissionsGranted = (sections: PermissionSection[]) => entriesOf(sections).every(({ value }) => value)

/** Returns the permissions that are switched on, and those of the role that aren't in the table. */
export function collectGrantedPermissions(sections: PermissionSection[], role: Role | null) {
  const switches = new Map(entriesOf(sections).map(({ kind, value }) => [kind, value]))
  const granted = PERMISSION_KINDS.filter(kind => switches.get(kind) ?? role?.permissions[PERMISSIONS[kind].flag])
  return new P.Permission.GroupPermissionSet(granted.map(kind => P.Permission.GroupPermission[kind]()))
}

/** Returns the permissions of a role, as sent to the server. */
export const permissionsOf = (sections: PermissionSection[], role: Role | null) =>
  allPermissionsGranted(sections)
    ? P.Permission.GroupPermissions.All()
    : P.Permission.GroupPermissions.Random(collectGrantedPermissions(sections, role))
