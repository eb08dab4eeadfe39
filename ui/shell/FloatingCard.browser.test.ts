import { expect, test } from 'vitest'
import { h } from 'vue'
import { mount } from '#ui/testing.ts'
import FloatingCard from './FloatingCard.vue'

const place = async (xPos: number, yPos: number, offsetFromBorder?: number) => {
  const card = () => h('div', { style: 'width: 100px; height: 50px' })
  const { find } = await mount(FloatingCard, { xPos, yPos, offsetFromBorder }, { slots: { default: card } })
  await new Promise(resolve => setTimeout(resolve))
  const { left, top, right, bottom } = find('#floating-card')!.getBoundingClientRect()
  return { left, top, right: innerWidth - right, bottom: innerHeight - bottom }
}

test('places the card at the given position, but always inside the window', async () => {
  expect(await place(100, 5)).toMatchObject({ left: 98, top: 14 })
  expect(await place(5, 100, 30)).toMatchObject({ left: 28, top: 98 })
  const { right, bottom } = await place(5000, 5000)
  expect([right, bottom]).toEqual([18, 18])
})
