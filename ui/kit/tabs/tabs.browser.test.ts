import '#ui/styles/index.css'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { mount } from '#ui/testing.ts'
import TabContainer from './TabContainer.vue'

test('the open tab is in view in a narrow window, whatever else the strip holds', async () => {
  await page.viewport(320, 600)
  const names = ['members', 'invitations', 'roles', 'notifications']
  const routes = names.map(name => ({ path: `/${name}`, name, component: { render: () => null } }))
  const tabs = names.map(name => ({ type: 'standard', name, route: { name } }))
  const { find, router, set } = await mount(TabContainer, { tabs }, { routes, path: '/notifications' })
  const shown = () => {
    const [tab, strip] = ['[aria-current=page]', 'nav'].map(selector => find(selector)!.getBoundingClientRect())
    return [find('[aria-current=page]')!.textContent, tab!.left >= strip!.left - 1 && tab!.right <= strip!.right + 1]
  }
  await expect.poll(shown).toEqual(['notifications', true])
  await set({ tabs: tabs.map(tab => ({ ...tab, badge: 12 })) })
  await expect.poll(shown).toEqual(['notifications12', true])
  await router.push('/members')
  await expect.poll(shown).toEqual(['members12', true])
})
