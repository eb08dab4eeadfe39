import { Extension } from '@tiptap/core'
import { Plugin } from '@tiptap/pm/state'

const isOfButton = (_view: unknown, { target }: Event) => target instanceof Element && target.closest('button') !== null

/** Keeps the editor from handling keys that are pressed on a button in the text, such as the arrow of a toggle list. */
export const ignoreButtonKeys = Extension.create({
  name: 'ignoreButtonKeys',
  addProseMirrorPlugins: () => [
    new Plugin({ props: { handleDOMEvents: { keydown: isOfButton, keypress: isOfButton, keyup: isOfButton } } }),
  ],
})
