import '#ui/styles/index.css'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { h } from 'vue'
import { mount } from '#ui/testing.ts'
import TabContainer from './TabContainer.vue'
import TabContainerControls from './TabContainerControls.vue'

test('keeps the active tab in view in a narrow window', async () => {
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

test('scrolls to the top on a search, to show the first results', async () => {
  await page.viewport(1280, 600)
  const slots = {
    default: () => h('p', { style: 'height: 5000px' }),
    controls: () => h(TabContainerControls, { title: '', query: '' }),
  }
  const { find } = await mount(TabContainer, { tabs: [], style: 'height: 600px' }, { slots })
  const content = find('.tab-container__content-wrapper')!
  await userEvent.click(find('input')!)
  content.scrollTo(0, 3000)
  await userEvent.keyboard('A')
  expect(content.scrollTop).toBe(0)
})
