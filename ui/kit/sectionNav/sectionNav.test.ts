import { expect, test, vi } from 'vitest'
import type { RouteRecordRaw } from 'vue-router'
import { RouteModule, registerRoutes } from '#client/navigation/registry.ts'
import { mount } from '#ui/testing.ts'
import CreatablesSectionNav from './CreatablesSectionNav.vue'
import type { Sections } from './sections.ts'

const page = (name: string): RouteRecordRaw => ({
  name,
  path: `/${name}`,
  component: { render: () => null },
  meta: { icon: `${name}-icon`, getName: name },
})
const { routes } = registerRoutes(
  RouteModule.Misc,
  ['chat', 'drive', 'friends', 'library', 'market', 'members', 'notifications', 'roles', 'settings'].map(page),
)
const to = (name: string) => ({ route: { name } })
const ofGroup = {
  chat: to('chat'),
  drive: to('drive'),
  libraries: to('library'),
  marketplace: to('market'),
  members: { ...to('members'), additional: ['roles'], onlineCount: 3, totalCount: 8 },
  notifications: { ...to('notifications'), silent: false },
  search: to('search'),
}
const ofProfile = {
  drive: to('drive'),
  friends: to('friends'),
  libraries: to('library'),
  marketplace: to('market'),
  notifications: { ...to('notifications'), silent: true },
  settings: to('settings'),
}

const nameOf = (button: Element) => button.querySelector('.section-nav-button__name')?.textContent

async function open(sections: Sections | null, path = '/drive') {
  const navigated = vi.fn()
  const mounted = await mount(CreatablesSectionNav, { routes: sections, onNavigate: navigated }, { routes, path })
  const buttons = [...mounted.root.querySelectorAll<HTMLElement>('.section-nav__list .section-nav-button')]
  return { ...mounted, navigated, names: buttons.map(nameOf) }
}

test.each([
  ['a group', ofGroup, ['Market', 'library', 'chat', 'members', 'drive', 'notifications'], ['Apps', 'Manage'], 1],
  ['a profile', ofProfile, ['friends', 'Market', 'library', 'drive', 'settings', 'notifications'], ['Manage'], 0],
  ['nothing', null, [], [], 0],
])('shows the sections of %s in order', async (_, sections, names, groups, dividers) => {
  const { root, names: shown } = await open(sections)
  expect(shown).toEqual(names)
  expect(Array.from(root.querySelectorAll('.section-nav-subsection__label'), el => el.textContent)).toEqual(groups)
  expect(root.querySelectorAll('.section-divider')).toHaveLength(dividers)
})

test('a section is also active on its additional routes', async () => {
  const { root } = await open(ofGroup, '/roles')
  const active = root.querySelectorAll('.section-nav-button--active')
  expect(Array.from(active, nameOf)).toEqual(['members'])
})

test('shows an icon for silent notifications', async () => {
  expect((await open(ofProfile)).find('.fa-bell-slash')).not.toBeNull()
})

test('emits `navigate` before the profile opens', async () => {
  const order: string[] = []
  const { root } = await mount(
    CreatablesSectionNav,
    {
      routes: { profile: { route: null, onClick: () => order.push('open') } },
      onNavigate: () => order.push('navigate'),
    },
    { routes },
  )
  root.querySelector<HTMLElement>('.section-nav-button')!.click()
  expect(order).toEqual(['navigate', 'open'])
})
