import { expect, test } from 'vitest'
import { mount } from '#ui/testing.ts'
import ChangelogView from './ChangelogView.vue'

test('the release notes say that there are none', async () => {
  const routes = [{ path: '/', name: 'misc:changelog', component: ChangelogView }]
  const { root } = await mount(ChangelogView, {}, { routes })
  expect(root.textContent).toContain('Release Notes')
  expect(root.textContent).toContain('No Changes')
  expect(root.textContent).toContain('There are no changes to view at this time.')
})
