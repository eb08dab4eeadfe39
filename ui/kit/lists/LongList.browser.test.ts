import { expect, test } from 'vitest'
import { h } from 'vue'
import ScrollableModal from '../overlay/ScrollableModal.vue'
import { mount } from '#ui/testing.ts'
import LongList from './LongList.vue'

test('of thousands of entries only those near are there, and none moves when others come', async () => {
  const entries = Array.from({ length: 3000 }, (_, at) => at)
  const rows = ({ part }: { part: number[] }) =>
    part.map(at => h('p', { id: `entry-${at}`, style: 'height: 20px; margin: 0' }, at))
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
