import type { Plugin } from 'vite'

const ASKED = 'context.layersWithOutsidePointerEventsDisabled.has(layer)'
const LISTED = '[...context.layersWithOutsidePointerEventsDisabled].includes(layer)'

/**
 * Fixes a memory leak with closed dialogs, menus and popovers. At every pointer press, reka-ui checks each open one
 * with `has()` on a reactive set, and Vue never releases the values that such a set was asked for: the panel and,
 * through it, the page that opened it.
 */
export const closedLayers: Plugin = {
  name: 'closed-layers',
  // In development and in tests, Vite bundles packages separately, with their own plugins.
  config: () => ({ optimizeDeps: { rolldownOptions: { plugins: [{ name: closedLayers.name, transform }] } } }),
  transform,
}

function transform(code: string, id: string) {
  if (!/reka-ui\/dist\/DismissableLayer\/DismissableLayer\.js/.test(id)) return
  if (!code.includes(ASKED)) throw new Error(`${id} has changed. Adapt tools/closedLayers.ts to it.`)
  return code.replace(ASKED, LISTED)
}
