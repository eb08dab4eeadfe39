import type { SuggestionOptions, SuggestionProps } from '@tiptap/suggestion'
import { VueRenderer } from '@tiptap/vue-3'
import type { Component } from 'vue'

/** Methods that the component of a pop-up must expose. */
export interface SuggestionList {
  /** Returns whether the key was handled. */
  onKeyDown(press: { event: KeyboardEvent }): boolean
}

/**
 * Delay before the pop-up closes on blur, in milliseconds. A click on the pop-up blurs the editor, and must still be
 * handled.
 */
const CLOSING_DELAY = 100

/**
 * Shows a component while the user types after a trigger character. The component gets `editor`, `items` and `command`,
 * and renders itself into its layer. Closes on Escape, and when the editor loses the focus.
 */
export const suggestionPopup =
  (component: Component): NonNullable<SuggestionOptions['render']> =>
  () => {
    let close = () => {}
    let popup: VueRenderer | null = null

    function open({ editor }: SuggestionProps, props: Record<string, unknown>) {
      const opened = new VueRenderer(component, { editor, props: { ...props, onClose: () => close() } })
      const closeSoon = () => setTimeout(() => popup === opened && close(), CLOSING_DELAY)
      const closeNow = () => close()
      editor.on('blur', closeSoon)
      editor.on('destroy', closeNow)
      popup = opened
      close = () => {
        editor.off('blur', closeSoon)
        editor.off('destroy', closeNow)
        opened.destroy()
        popup = null
        close = () => {}
      }
    }
    return {
      onUpdate(suggestion) {
        if (suggestion.loading) return
        const { editor, items, command } = suggestion
        if (popup) popup.updateProps({ items, command })
        else open(suggestion, { editor, items, command })
      },
      onKeyDown({ event }) {
        if (event.key !== 'Escape') return (popup?.ref as SuggestionList | undefined)?.onKeyDown({ event }) ?? false
        close()
        return true
      },
      /**
       * Tiptap also calls this when a plugin is added to the editor. The typed text is still highlighted then, and the
       * pop-up stays open.
       */
      onExit: ({ decorationNode }) => decorationNode?.isConnected || close(),
    }
  }
