import '#ui/styles/index.css'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import OverlayLayer from '#ui/kit/overlay/OverlayLayer.vue'
import { mount } from '#ui/testing.ts'
import ProfilePageFrame from './ProfilePageFrame.vue'

test.each([
  [1200, 600],
  [600, 1200],
])('closes although the window is resized from %i to %i pixels meanwhile', async (before, after) => {
  await page.viewport(before, 700)
  const { find } = await mount(OverlayLayer)
  const layout = useAppLayoutStore()
  layout.setOverlay(ProfilePageFrame, { title: 'Ada' })
  await expect.poll(() => find('[role=dialog]')).not.toBeNull()
  await userEvent.keyboard('{Escape}')
  await page.viewport(after, 700)
  await expect.poll(() => layout.getOverlays()).toEqual([])
})
