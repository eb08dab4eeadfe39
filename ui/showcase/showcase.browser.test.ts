import '#ui/styles/index.css'
import axe from 'axe-core'
import { expect, test } from 'vitest'
import { AppearanceMode } from '#ui/kit/base/localSettings.ts'
import { useThemeStore } from '#ui/kit/base/theme.ts'
import { mount } from '#ui/testing.ts'
import Showcase from './Showcase.vue'

test.each(['LightMode', 'DarkMode'] as const)('nobody is kept out by any component in %s', async mode => {
  const { root } = await mount(Showcase)
  useThemeStore().setAppearanceMode(AppearanceMode[mode])
  const { violations } = await axe.run(root, { resultTypes: ['violations'] })
  const serious = violations.filter(({ impact }) => impact === 'serious' || impact === 'critical')
  expect(serious.map(({ id, nodes }) => [id, ...nodes.map(({ html }) => html)])).toEqual([])
})
