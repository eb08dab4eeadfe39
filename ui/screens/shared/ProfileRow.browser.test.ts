import { expect, test } from 'vitest'
import { h } from 'vue'
import ScrollableModal from '#ui/kit/overlay/ScrollableModal.vue'
import { mount } from '#ui/testing.ts'
import ProfileRow from './ProfileRow.vue'

test('renders the rows of a long list when they come near the viewport', async () => {
  const rows = Array.from({ length: 100 }, (_, at) => h(ProfileRow, () => `Actions ${at}`))
  const { root } = await mount(ScrollableModal, { title: 'Members' }, { slots: { default: () => rows } })
  expect(root.textContent).toContain('Actions 1')
  expect(root.textContent).not.toContain('Actions 99')
  root.querySelector('.profile-row:last-child')!.scrollIntoView()
  await expect.poll(() => root.textContent).toContain('Actions 99')
})
