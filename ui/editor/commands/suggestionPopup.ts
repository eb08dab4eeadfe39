import type { SuggestionOptions } from '@tiptap/suggestion'
import type { Component } from 'vue'
import { unbuilt } from '../../unbuilt.ts'

/** What the component of a pop-up exposes. */
export interface SuggestionList {
  /** Whether the key was handled. */
  onKeyDown(press: { event: KeyboardEvent }): boolean
}

/**
 * Shows a component while something is typed after a trigger. Escape ends it, and so does the editor's losing the
 * focus, 100 ms later: a press on the pop-up itself must still arrive.
 */
export const suggestionPopup: (component: Component) => NonNullable<SuggestionOptions['render']> = unbuilt
