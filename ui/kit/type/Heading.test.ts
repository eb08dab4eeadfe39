import { expect, test } from 'vitest'
import { mount } from '#ui/testing.ts'
import Heading from './Heading.vue'

test('sets classes for its appearance', async () => {
  const heading = await mount(Heading, { level: 2, wrap: false }, { slots: { default: () => 'Members' } })
  expect([heading.el.tagName, heading.el.className, heading.el.textContent]).toEqual([
    'H2',
    'heading heading--left heading--bold heading--no-wrap',
    'Members',
  ])
  await heading.set({ color: 'light', textShadow: true, wrap: true })
  expect([...heading.el.classList]).toEqual(expect.arrayContaining(['heading--light', 'heading--shadow']))
})
