import type { Plugin } from 'vite'

const ASKED = 'context.layersWithOutsidePointerEventsDisabled.has(layer)'
const LISTED = '[...context.layersWithOutsidePointerEventsDisabled].includes(layer)'

/**
 * Lets go of closed dialogs, menus and popovers. At every press, the component kit asks a reactive set about each open
 * one, and for ever Vue keeps what such a set was asked about: the panel, and with it the page that had opened it.
 */
export const closedLayers: Plugin = {
  name: 'closed-layers',
  // Under development and in tests, packages are bundled apart.
  config: () => ({ optimizeDeps: { rolldownOptions: { plugins: [{ name: closedLayers.name, transform }] } } }),
  transform,
}

function transform(code: string, id: string) {
  if (!/reka-ui\/dist\/DismissableLayer\/DismissableLayer\.js/.test(id)) return
  if (!code.includes(ASKED)) throw new Error(`${id} no longer asks as tools/closedLayers.ts expects.`)
  return code.replace(ASKED, LISTED)
}
