import type { SuggestionOptions, SuggestionProps } from '@tiptap/suggestion'
import { VueRenderer } from '@tiptap/vue-3'
import type { Component } from 'vue'

/** What the component of a pop-up exposes. */
export interface SuggestionList {
  /** Whether the key was handled. */
  onKeyDown(press: { event: KeyboardEvent }): boolean
}

/** A press on the pop-up takes the focus from the editor, and must still arrive. */
const CLOSING_DELAY = 100

/**
 * Shows a component while something is typed after a trigger. It gets `editor`, `items` and `command`, and draws itself
 * into its layer. Escape ends it, and so does the editor's losing the focus.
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
      /** The toolkit also says so when another tool joins the editor. What was typed is still marked then. */
      onExit: ({ decorationNode }) => decorationNode?.isConnected || close(),
    }
  }
