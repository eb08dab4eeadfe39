import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import { t } from '#ui/kit/i18n/i18n.ts'
import type { QuickAction } from '#ui/kit/menus/quickAction.ts'
import CreateGroupForm from './CreateGroupForm.vue'
import GroupListForm from './GroupListForm.vue'

/** Returns the quick actions for creating groups and group lists. */
export function useGroupsQuickActions(): QuickAction[] {
  const { setOverlay } = useAppLayoutStore()
  const action = (kind: 'group' | 'groupList', icon: string, onClick: () => void): QuickAction => ({
    title: t(`terms.${kind}.single`),
    description: t(`modules.creatables.descriptions.${kind}.short`),
    icon,
    onClick,
  })
  return [
    action('groupList', 'list', () => setOverlay(GroupListForm)),
    action('group', 'users', () => setOverlay(CreateGroupForm)),
  ]
}
