import { expect, test } from 'vitest'
import { h, nextTick, shallowRef } from 'vue'
import ScrollableModal from '../overlay/ScrollableModal.vue'
import { mount } from '#ui/testing.ts'
import LongList from './LongList.vue'

const entries = Array.from({ length: 3000 }, (_, at) => at)
const rows = ({ part }: { part: number[] }) =>
  part.map(at => h('p', { id: `entry-${at}`, style: 'height: 20px; margin: 0' }, at))

test('renders only entries near the viewport, and does not move them when others are added', async () => {
  const list = () => h(LongList, { entries, entryHeight: 20 }, { default: rows })
  const { find, root } = await mount(ScrollableModal, { title: 'Everybody' }, { slots: { default: list } })
  expect(root.querySelectorAll('p').length).toBeLessThan(200)

  const place = (id: string) => find(id)!.offsetTop - find('#entry-0')!.offsetTop
  const far = [...root.querySelectorAll('.long-list-part')].at(-1)!
  far.scrollIntoView()
  await expect.poll(() => find('#entry-2999')).not.toBeNull()
  expect(place('#entry-2999')).toBe(2999 * 20)
  expect(find('#entry-1500')).toBeNull()
})

test('does not render new entries far above the viewport', async () => {
  const found = shallowRef(entries.slice(0, 40))
  const end = h('p', { id: 'end', style: 'height: 3000px' }, 'The end')
  const list = () => [h(LongList, { entries: found.value, entryHeight: 20 }, { default: rows }), end]
  const { find, root } = await mount(ScrollableModal, { title: 'Everybody' }, { slots: { default: list } })
  find('#end')!.scrollIntoView({ block: 'end' })
  await new Promise(requestAnimationFrame)

  found.value = entries
  await nextTick()
  expect(root.querySelectorAll('p[id^=entry]').length).toBeLessThan(200)
})
