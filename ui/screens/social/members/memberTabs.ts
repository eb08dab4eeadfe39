import { type TextKeyIn, t } from '#ui/kit/i18n/i18n.ts'
import { ICON_CROWN, ICON_MEMBERS } from '#ui/kit/icons/names.ts'
import { type PageTabs, pageTab, tab } from '../../shared/sectionTabs.ts'

/** The tabs of a group's members and roles. A role's page has none before it is known which role it is about. */
export function memberTabs(group: string, roleId: number | null, roleName?: string, newsOfRoles = 0): PageTabs[] {
  const params = { group }
  const name = (key: TextKeyIn<'routes.locations'>) => t(`routes.locations.${key}`)
  const role = (id: number) =>
    pageTab(ICON_CROWN, roleName?.trim() || name('role'), 'group:role', { params: { group, role: String(id) } })
  return [
    {
      on: ['group:members:invites:create'],
      tabs: [pageTab(ICON_MEMBERS, name('createInvite'), 'group:members:invites:create', { params })],
    },
    {
      on: ['group:roles:create'],
      tabs: [pageTab(ICON_CROWN, name('createRole'), 'group:roles:create', { params })],
    },
    { on: ['group:role'], tabs: roleId === null ? [] : [role(roleId)] },
    {
      tabs: [
        pageTab(ICON_MEMBERS, t('terms.member.plural'), 'group:members', { params }),
        tab(t('terms.role.plural'), 'group:roles', { params, badge: newsOfRoles || undefined }),
      ],
    },
  ]
}
