import { type Component, createCommentVNode, Fragment, h, nextTick } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import type { RouteRecordRaw } from 'vue-router'
import { usePreferencesStore } from '#client/stores/preferences.ts'
import { mount } from '#ui/testing.ts'
import { eventBus } from '../base/eventBus.ts'
import { provideSoftKeyboardContext } from '../platform/softKeyboard.ts'
import type { Tab, TabControl } from './tab.ts'
import TabBar from './TabBar.vue'
import TabContainer from './TabContainer.vue'
import TabContainerControls from './TabContainerControls.vue'
import TabContainerMobileControls from './TabContainerMobileControls.vue'

const Page: Component = { render: () => null }
const routes: RouteRecordRaw[] = [
  { path: '/', name: 'home', component: Page },
  { path: '/child', name: 'child', component: Page, meta: { backRoute: () => ({ name: 'home' }) } },
  { path: '/section', name: 'section', component: Page, meta: { sectionNav: Page } },
  { path: '/section/child', name: 'section:child', component: Page, meta: { backRoute: () => ({ name: 'section' }) } },
  { path: '/still', name: 'still', component: Page, meta: { noScroll: true } },
  { path: '/chat', name: 'group:chat', component: Page },
  { path: '/groups/:group/members', name: 'group:members', component: Page },
]
const tab = (name: string, more: Partial<Tab> = {}): Tab => ({ type: 'icon', name, route: { name: 'home' }, ...more })
const setWidth = (width: number) =>
  (window as unknown as { happyDOM: { setViewport(size: object): void } }).happyDOM.setViewport({ width })
const texts = (root: HTMLElement, selector: string) => [...root.querySelectorAll(selector)].map(el => el.textContent)

beforeEach(() => {
  localStorage.clear()
  setWidth(1400)
})

test('shows the visible tabs, prominent ones first, and offers those that can be added', async () => {
  const tabs = [
    tab('A', { badge: 0, route: { name: 'home' } }),
    tab('B', { prominent: true, route: { name: 'child' } }),
    tab('C', { type: 'conditional', condition: () => true, route: { name: 'section' } }),
    tab('D', { type: 'conditional', condition: () => false, route: { name: 'still' } }),
  ]
  const { root, set } = await mount(TabBar, { config: { tabs } }, { routes })
  expect(texts(root, '.tab-bar-tab__name')).toEqual(['B', 'A', 'C'])
  expect(texts(root, '.tab-bar-tab__badge')).toEqual(['0'])
  expect(root.querySelector('.tab-bar__add')).toBeNull()
  await set({ config: { tabs: [...tabs, { ...tabs[3]!, onAdd() {} }] } })
  expect(root.querySelector('.tab-bar__add')).not.toBeNull()
})

test('shows the search of a tab bar only if there are other controls', async () => {
  const controls: TabControl[] = [{ type: 'button', title: 'Sort', onClick: vi.fn() }]
  const { root, set, find } = await mount(TabBar, { config: { tabs: [] }, query: '' }, { routes })
  expect(root.querySelector('.tab-bar__controls-wrapper, .search-bar')).toBeNull()
  await set({ config: { tabs: [], controls } })
  expect(find('.search-bar')).not.toBeNull()
  find('[aria-label="Sort"]')!.click()
  expect(controls[0]!.onClick).toHaveBeenCalledOnce()
})

test.each([
  ['/', 1400, null],
  ['/', 800, null],
  ['/child', 1400, 'home'],
  ['/section', 1400, null],
  ['/section', 800, 'switcher'],
])('on %s in a window of %i pixels, the back button leads to: %s', async (path, width, target) => {
  setWidth(width)
  const showSwitcher = vi.fn()
  eventBus.on('SHOW_CONTEXT_SWITCHER', showSwitcher)
  const { find, router } = await mount(TabContainer, { tabs: [] }, { routes, path })
  const back = find('.tab-container__pop')
  expect(Boolean(back)).toBe(target !== null)
  back?.click()
  await vi.waitFor(() => expect(router.currentRoute.value.name === 'home').toBe(path === '/' || target === 'home'))
  expect(showSwitcher).toHaveBeenCalledTimes(target === 'switcher' ? 1 : 0)
  eventBus.off('SHOW_CONTEXT_SWITCHER', showSwitcher)
})

test('a double click on the back button goes back only once', async () => {
  setWidth(800)
  const showSwitcher = vi.fn()
  eventBus.on('SHOW_CONTEXT_SWITCHER', showSwitcher)
  const { find, router } = await mount(TabContainer, { tabs: [] }, { routes, path: '/section/child' })
  for (const detail of [1, 2]) {
    find('.tab-container__pop')!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }))
    await vi.waitFor(() => expect(router.currentRoute.value.name).toBe('section'))
  }
  expect(showSwitcher).not.toHaveBeenCalled()
  eventBus.off('SHOW_CONTEXT_SWITCHER', showSwitcher)
})

test('a tab is also active on its additional routes, and can be hidden', async () => {
  const tabs = [
    tab('Own', { route: { name: 'child' } }),
    tab('Additional', { route: { name: 'home' }, additionalRouteNames: ['child'] }),
    tab('Other', { route: { name: 'section' } }),
    tab('Hidden', { show: false }),
  ]
  const { root } = await mount(TabContainer, { tabs }, { routes, path: '/child' })
  for (const sign of ['.tab-container-tab--active', '[aria-current="page"]'])
    expect(texts(root, `${sign} .tab-container-tab__name`)).toEqual(['Own', 'Additional'])
  expect(texts(root, '.tab-container-tab__name')).toHaveLength(3)
})

test.each([
  ['/', {}, true],
  ['/', { deferScrolling: true }, false],
  ['/still', {}, false],
])('content on %s with %o scrolls: %s', async (path, props, scrolls) => {
  const { find } = await mount(TabContainer, props, { routes, path })
  expect(find('.tab-container__content-wrapper--scrollable') !== null).toBe(scrolls)
})

test('opens the side panel only if it has content, and keeps it open on the next page', async () => {
  const slideout = { icon: 'comments', title: 'Chat', badge: 0 }
  const empty = await mount(TabContainer, { slideout }, { routes })
  empty.find('.tab-container__slideout-trigger')!.click()
  await nextTick()
  expect(usePreferencesStore().slideoutOpen).toBe(true)
  expect(empty.find('.tab-container__slideout--open')).toBeNull()

  const slots = { slideout: () => 'inside' }
  const { find } = await mount(TabContainer, { slideout }, { routes, slots })
  expect(find('.tab-container__slideout-content')!.textContent).toBe('inside')
  expect(find('.tab-container__slideout-badge')!.textContent).toBe('0')
  expect(find('.tab-container__content--width-restricted')).toBeNull()
})

test('resizes the side panel within its limits, by mouse and by keyboard', async () => {
  const slideout = { icon: 'comments', title: 'Chat' }
  const { find } = await mount(TabContainer, { slideout }, { routes, slots: { slideout: () => 'inside' } })
  const preferences = usePreferencesStore()
  preferences.slideoutOpen = true
  await nextTick()
  const grabber = find('.tab-container__slideout-grabber')!
  const size = () => parseFloat(preferences.slideoutSize)
  const drag = async (clientX: number) => {
    window.dispatchEvent(new MouseEvent('mousemove', { clientX }))
    await new Promise(resolve => requestAnimationFrame(resolve))
    return size()
  }
  // A right click must not start a drag, since the context menu would swallow its `mouseup` event.
  grabber.dispatchEvent(new MouseEvent('mousedown', { button: 2 }))
  expect(await drag(window.innerWidth)).toBe(50)
  grabber.dispatchEvent(new MouseEvent('mousedown'))
  expect(await drag(0)).toBe(50)
  expect(await drag(window.innerWidth)).toBe(20)
  expect(await drag(window.innerWidth * 0.7 + 48)).toBeCloseTo(30)
  window.dispatchEvent(new MouseEvent('mouseup'))
  expect(await drag(0)).toBeCloseTo(30)
  for (const key of ['ArrowRight', 'ArrowRight', 'ArrowRight', 'ArrowLeft'])
    grabber.dispatchEvent(new KeyboardEvent('keydown', { key }))
  expect(size()).toBe(25)
  grabber.dispatchEvent(new MouseEvent('dblclick'))
  expect(preferences.slideoutSize).toBe('50%')
})

test('in a narrow window, the page controls the side panel', async () => {
  setWidth(800)
  const onToggleSlideout = vi.fn()
  const slideout = { icon: 'comments', title: 'Chat', open: true }
  const slots = { slideout: () => 'inside' }
  const { find } = await mount(TabContainer, { slideout, onToggleSlideout }, { routes, slots })
  expect(find('.tab-container__slideout--open')).not.toBeNull()
  find('.tab-container__slideout-trigger')!.click()
  expect(onToggleSlideout).toHaveBeenCalledOnce()
  expect(usePreferencesStore().slideoutOpen).toBe(false)
})

test.each([1400, 800])(
  'at %i pixels, shows a search field only on pages with a search, and clears it on the next page',
  async width => {
    setWidth(width)
    const onQuery = vi.fn()
    const props = { title: 'Members', query: null, 'onUpdate:query': onQuery }
    const { root, set, router } = await mount(TabContainerControls, props, { routes })
    root.querySelector<HTMLElement>('[aria-label="View Members"]')?.click()
    await nextTick()
    expect(root.querySelector('.search-bar')).toBeNull()
    await router.push('/groups/1/members')
    expect(onQuery).not.toHaveBeenCalled()
    await set({ query: 'ada' })
    await vi.waitFor(() => expect(root.querySelector('.search-bar')).not.toBeNull())
    await router.push('/groups/2/members')
    expect(onQuery).toHaveBeenLastCalledWith('')
  },
)

test.each([
  ['no content', [], false, false],
  ['only a `v-if` that is false', [createCommentVNode('v-if'), h(Fragment, [])], false, false],
  ['some content', [h('div', 'x')], false, true],
  ['only a search', [], true, true],
])('shows the button for controls only if there are any: %s', async (_, content, searchable, hasTrigger) => {
  const slots = { default: () => content }
  const { find } = await mount(TabContainerMobileControls, { title: '', searchable }, { routes, slots })
  expect(find('[aria-label="View More"]') !== null).toBe(hasTrigger)
})

test.each([
  ['/', '300px'],
  ['/chat', '0px'],
])('the on-screen keyboard adds padding below the content of %s: %s', async (path, padding) => {
  const setup = () => {
    provideSoftKeyboardContext()
    return () => h(TabContainer)
  }
  const { el } = await mount({ setup }, {}, { routes, path })
  eventBus.emit('KEYBOARD_DID_SHOW', { keyboardHeight: 300 })
  await nextTick()
  expect(el.style.getPropertyValue('--bottom-padding')).toBe(padding)
})
