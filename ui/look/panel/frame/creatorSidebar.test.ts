import { h } from 'vue'
import { expect, test, vi } from 'vitest'
import { mount } from '#ui/testing.ts'
import CreatorSidebar from './CreatorSidebar.vue'
import type { SidebarTab } from './creatorSidebar.ts'

const tab = (identifier: string, more: Partial<SidebarTab> = {}): SidebarTab => ({
  identifier,
  label: identifier.toUpperCase(),
  icon: 'text',
  disabled: false,
  searchable: false,
  ...more,
})
async function open(tabs: SidebarTab[], activeTab: string | null) {
  const view = vi.fn()
  const slots = { default: ({ query }: { query: string }) => h('p', query) }
  const { find, root, set } = await mount(CreatorSidebar, { tabs, activeTab, onView: view }, { slots })
  const press = async (name: string) => {
    const button = await vi.waitFor(() => find(`[aria-label="${name}"]`) ?? Promise.reject(new Error(name)))
    button.click()
  }
  const states = () => [...root.querySelectorAll('.creator-sidebar-tab')].map(each => each.getAttribute('data-state'))
  return { find, press, set, states, view, title: () => find('h2')?.textContent }
}

test('without an active tab, the title is that of the first one, and a single tab shows no tab bar', async () => {
  const { states, title, set } = await open([tab('a'), tab('b')], null)
  expect([title(), states()]).toEqual(['A', ['inactive', 'inactive']])
  await set({ tabs: [tab('b')] })
  expect([title(), states()]).toEqual(['B', []])
})

test('a click on a disabled tab is emitted, and the parent decides', async () => {
  const { press, states, view } = await open([tab('a'), tab('b', { disabled: true })], 'a')
  await press('View B')
  expect(view.mock.calls).toEqual([['b']])
  expect(states()).toEqual(['active', 'inactive'])
})

test('closing the search or changing the tab clears the query', async () => {
  const tabs = [tab('a', { searchable: true }), tab('b', { searchable: true })]
  const { find, press, set } = await open(tabs, 'a')
  async function search() {
    await press('Search')
    const field = await vi.waitFor(() => find<HTMLInputElement>('input') ?? Promise.reject(new Error('no field')))
    expect(field.value).toBe('')
    field.value = 'wide'
    field.dispatchEvent(new Event('input'))
    await vi.waitFor(() => expect(find('p')?.textContent).toBe('wide'))
  }
  await search()
  await press('Cancel')
  await vi.waitFor(() => expect(find('p')?.textContent).toBe(''))
  await search()
  await set({ activeTab: 'b' })
  await vi.waitFor(() => expect(find('p')?.textContent).toBe(''))
})
