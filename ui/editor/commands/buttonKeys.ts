import { Extension } from '@tiptap/core'
import { Plugin } from '@tiptap/pm/state'

const isOfButton = (_view: unknown, { target }: Event) => target instanceof Element && target.closest('button') !== null

/** A text holds buttons, such as the arrow of a toggle list. What is pressed on one is meant for it alone. */
export const buttonKeys = Extension.create({
  name: 'buttonKeys',
  addProseMirrorPlugins: () => [
    new Plugin({ props: { handleDOMEvents: { keydown: isOfButton, keypress: isOfButton, keyup: isOfButton } } }),
  ],
})
