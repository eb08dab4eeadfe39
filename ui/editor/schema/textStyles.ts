import type { Extension } from '@tiptap/core'
import { BackgroundColor, Color, FontFamily, TextStyle } from '@tiptap/extension-text-style'
import { ColorUtil } from '#ui/kit/base/colorUtil.ts'
import { CHOSEN_STYLE_ATTRIBUTES, type Style } from './chosenStyleAttributes.ts'

/**
 * Returns a color, or null if it is invalid or transparent. Other pages may write anything here, and an invalid color
 * couldn't be saved.
 */
function readColor(text: string | null) {
  try {
    return text && ColorUtil.parseToRGBA(text).alpha > 0 ? text : null
  } catch {
    return null
  }
}
const readFont = (text: string | null) => text

const withChosenAttribute = (extension: Extension, style: Style, read = readColor) =>
  extension.extend({
    addGlobalAttributes() {
      const [styles] = this.parent?.() ?? []
      const given = styles!.attributes[style]!
      const attribute = {
        ...given,
        parseHTML: (element: HTMLElement) => read(element.getAttribute(CHOSEN_STYLE_ATTRIBUTES[style])),
        renderHTML: (attributes: Record<string, string | null>) =>
          attributes[style]
            ? { ...given.renderHTML?.(attributes), [CHOSEN_STYLE_ATTRIBUTES[style]]: attributes[style] }
            : {},
      }
      return [{ ...styles!, attributes: { [style]: attribute } }]
    },
  })

export const textStyles = [
  TextStyle.extend({
    parseHTML: () => Object.values(CHOSEN_STYLE_ATTRIBUTES).map(name => ({ tag: `span[${name}]`, consuming: false })),
  }),
  withChosenAttribute(Color, 'color'),
  withChosenAttribute(BackgroundColor, 'backgroundColor'),
  withChosenAttribute(FontFamily, 'fontFamily', readFont),
]
