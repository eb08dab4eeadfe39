import '#ui/styles/index.css'
import { getActivePinia } from 'pinia'
import { defineComponent, h, onMounted, ref, useTemplateRef } from 'vue'
import { RouterView } from 'vue-router'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import * as P from '#protocol'
import { fillTestStores } from '#client/describe/testing.ts'
import { useNotificationStore } from '#client/stores/notification.ts'
import { mount } from '#ui/testing.ts'
import ScrollToButton from './ScrollToButton.vue'
import { useInfiniteScroll } from './useInfiniteScroll.ts'
import { useEntityNotificationTracking } from './notificationTracking.ts'
import { usePageScrollRestoration, useScrollRestoration } from './restoration.ts'
import { ScrollOrientation, useScrollStepper } from './useScrollStepper.ts'
import { provideScrollVisibilityContext } from './visibility.ts'

beforeEach(() => sessionStorage.clear())

/** Creates a scrolling element of 200 by 200 pixels, with content of `width` by `height`. */
function scroller({ width = 200, height = 200 }) {
  const el = document.createElement('div')
  el.style.cssText = 'width: 200px; height: 200px; overflow: auto; scrollbar-width: none'
  el.innerHTML = `<div style="width: ${width}px; height: ${height}px"></div>`
  document.body.append(el)
  onTestFinished(() => el.remove())
  return el
}
const frame = () => new Promise(resolve => requestAnimationFrame(() => requestAnimationFrame(resolve)))
/** Runs a composable inside a component. */
async function use<T>(composable: () => T): Promise<T> {
  let result: T
  const setup = () => {
    result = composable()
    return () => null
  }
  await mount({ setup })
  return result!
}

test.each([
  ['at the top', 'top', 1000, 50, false, false],
  ['in the middle', 'top', 1000, 250, true, false],
  ['near the end', 'top', 1000, 600, true, true],
  ['at the bottom of a chat', 'bottom', 1000, 790, false, false],
  ['near the top of a chat', 'bottom', 1000, 150, true, true],
  ['without overflow', 'top', 200, 0, false, false],
] as const)('reacts to the scroll position: %s', async (_, startAt, height, offset, showsButton, loads) => {
  const el = scroller({ height })
  const loadMore = vi.fn(async () => {})
  const disabled = ref(false)
  const { onScroll, showScrollToButton, toStart } = await use(() =>
    useInfiniteScroll(el, loadMore, { disabled, startAt }),
  )
  el.scrollTop = offset
  onScroll()
  await frame()
  expect([showScrollToButton.value, loadMore.mock.calls.length > 0]).toEqual([showsButton, loads])
  disabled.value = true
  expect(showScrollToButton.value).toBe(false)
  toStart()
  expect(el.scrollTop).toBe(startAt === 'top' ? 0 : height - 200)
})

test.each(['top', 'bottom'] as const)('centers the button for scrolling to the %s at that edge', async direction => {
  const { el, find } = await mount({
    render: () =>
      h('div', { style: 'position: relative; width: 200px; height: 200px' }, h(ScrollToButton, { direction })),
  })
  const [list, button] = [el, find('button')!].map(element => element.getBoundingClientRect())
  expect(button!.left + button!.width / 2 - list!.left).toBe(100)
  expect(Math.abs(button![direction] - list![direction])).toBe(16)
})

test('scrolls a strip in steps to its end and back', async () => {
  const el = ref(scroller({ width: 500 }))
  const strip = await use(() => useScrollStepper(el, ScrollOrientation.Horizontal, { scrollingIncrement: 3 }))
  const ways = () => [strip.canScrollBackward.value, strip.canScrollForward.value]
  expect(ways()).toEqual([false, true])
  strip.scrollForward()
  await expect.poll(() => el.value.scrollLeft).toBe(200)
  strip.scrollForward()
  await expect.poll(ways).toEqual([true, false])
  strip.scrollBackward()
  await expect.poll(() => el.value.scrollLeft).toBe(100)
  el.value = scroller({})
  await expect.poll(ways).toEqual([false, false])
  const tile = Object.assign(document.createElement('div'), { style: 'width: 300px; height: 1px' })
  el.value.append(tile)
  await expect.poll(ways).toEqual([false, true])
  tile.remove()
  await expect.poll(ways).toEqual([false, false])
})

test.each([
  ['with its container', useScrollRestoration],
  ['as a whole', usePageScrollRestoration],
])('restores the scroll position of a page that scrolls %s', async (_, remember) => {
  const Page = defineComponent({
    setup() {
      remember(null)
      return () =>
        h('div', { class: 'tab-container__content-wrapper', style: 'height: 200px; overflow: auto' }, [
          h('div', { style: 'height: 2000px' }),
        ])
    },
  })
  const routes = ['one', 'two'].map(name => ({ name, path: `/${name}/:id*`, component: { ...Page } }))
  sessionStorage.setItem('two-id:', '{"top":"far"}')
  const { find, router } = await mount({ render: () => h(RouterView) }, {}, { path: '/one/1/2', routes })
  const page = () => find('.tab-container__content-wrapper')!
  await frame()
  page().scrollTop = 640
  await router.push('/two')
  await frame()
  expect(page().scrollTop).toBe(0)
  await router.push('/one/3')
  await expect.poll(() => page().scrollTop).toBe(0)
  await router.push('/two')
  await router.push('/one/1/2')
  await expect.poll(() => page().scrollTop).toBe(640)
  expect(JSON.parse(sessionStorage.getItem('one-id:1,2')!)).toEqual({ top: 640, left: 0 })
})

test.each([50, 150, 500, 20_000])('reports when an element of %s px is visible in one of 200 px', async height => {
  const seen: boolean[] = []
  const List = defineComponent({
    setup() {
      const [el, entry] = [useTemplateRef<HTMLElement>('el'), useTemplateRef<HTMLElement>('entry')]
      const { observeVisibility } = provideScrollVisibilityContext({ el })
      onMounted(() => observeVisibility(entry.value!, visible => seen.push(visible)))
      const space = () => h('div', { style: 'height: 900px' })
      const list = () => [space(), h('div', { ref: 'entry', style: `height: ${height}px` }), space()]
      return () => h('div', { ref: 'el', style: 'height: 200px; overflow: auto' }, list())
    },
  })
  const { el } = await mount(List)
  const half = Math.min(height, 200) / 2
  for (const [top, isSeen] of [
    [700 + half - 5, false],
    [700 + half + 5, true],
    [900 + height - half - 5, true],
    [900 + height - half + 5, false],
  ] as const) {
    el.scrollTop = top
    await frame()
    await expect.poll(() => seen.at(-1)).toBe(isSeen)
  }
})

test('marks all notifications about an entity as read when it is in view on a visible page', async () => {
  const { group } = fillTestStores()
  const notifications = useNotificationStore()
  const queueReadReceipts = vi.fn((ids: number[]) => {
    for (const id of ids) notifications.markAsReadLocally(1, id)
  })
  Object.assign(notifications, { queueReadReceipts })
  const setPage = (visibilityState: string) => {
    Object.defineProperty(document, 'visibilityState', { configurable: true, value: visibilityState })
    document.dispatchEvent(new Event('visibilitychange'))
  }
  onTestFinished(() => setPage('visible'))
  const tell = (id: number) => {
    const renamed = P.Group.RoleChange.Name(new P.Common.Name('Scout'))
    const change = P.Group.GroupChange.Role(new P.Group.RoleEvent(new P.Id.RoleId(3), renamed))
    const event = new P.Group.GroupEvent({ groupId: new P.Id.GroupId(5), change })
    const kind = P.Notification.NotificationKind.GroupEvent(event)
    notifications.setNotification(1, new P.Notification.Notification({ id: new P.Id.NotificationId(id), kind }), false)
  }
  tell(1)
  tell(2)

  const Entry = defineComponent({
    setup() {
      const el = useTemplateRef<HTMLElement>('el')
      useEntityNotificationTracking(ref(group.members.roles.get(3)), el)
      return () => h('div', { ref: 'el', style: 'height: 50px' })
    },
  })
  const List = defineComponent({
    setup() {
      const el = useTemplateRef<HTMLElement>('el')
      provideScrollVisibilityContext({ el })
      return () =>
        h('div', { ref: 'el', style: 'height: 200px; overflow: auto' }, [
          h('div', { style: 'height: 900px' }),
          h(Entry),
        ])
    },
  })
  const routes = [{ name: 'group:roles', path: '/groups/:group/roles', component: List }]
  const { el } = await mount(
    { render: () => h(List) },
    {},
    { path: '/groups/5/roles', routes, pinia: getActivePinia()! },
  )
  await frame()
  expect(queueReadReceipts).not.toHaveBeenCalled()
  el.scrollTop = 900
  await expect.poll(() => queueReadReceipts.mock.calls).toEqual([[[1, 2]]])
  setPage('hidden')
  tell(3)
  await frame()
  await frame()
  expect(queueReadReceipts).toHaveBeenCalledOnce()
  setPage('visible')
  await expect.poll(() => queueReadReceipts.mock.calls.at(-1)).toEqual([[3]])
})
