import { expect, test } from 'vitest'
import { RouteModule, registerRoutes } from '#client/navigation/registry.ts'
import { mount } from '#ui/testing.ts'
import { miscRoutes } from '../routes/misc.ts'
import ChangelogView from './ChangelogView.vue'

test('shows that there are no release notes', async () => {
  const { root } = await mount(
    ChangelogView,
    {},
    { ...registerRoutes(RouteModule.Misc, miscRoutes), path: '/changelog' },
  )
  expect(root.textContent).toContain('Release Notes')
  expect(root.textContent).toContain('No Changes')
  expect(root.textContent).toContain('There are no changes to view at this time.')
})
