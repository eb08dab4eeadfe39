import type { Extension } from '@tiptap/core'
import { BackgroundColor, Color } from '@tiptap/extension-text-style'
import { ColorUtil } from '#ui/kit/base/colorUtil.ts'

/** Pasted texts bring colours that name no fixed one, such as `inherit` or `var()`, and could not be saved. */
export function readableColor(text: string) {
  try {
    return ColorUtil.parseToRGBA(text).alpha > 0 ? text : null
  } catch {
    return null
  }
}
const readable = (extension: Extension, attribute: 'color' | 'backgroundColor') =>
  extension.extend({
    addGlobalAttributes() {
      const [styles] = this.parent?.() ?? []
      const parseHTML = ({ style }: HTMLElement) => readableColor(style[attribute])
      return [{ ...styles!, attributes: { [attribute]: { ...styles!.attributes[attribute], parseHTML } } }]
    },
  })

export const color = readable(Color, 'color')
export const backgroundColor = readable(BackgroundColor, 'backgroundColor')
