import type { Ref } from 'vue'
import { unbuilt } from '../../unbuilt.ts'

/** Ends composing on Escape, and on a press elsewhere in the frame. Pickers and dialogs don't count as elsewhere. */
export const useComposerDismissal: (
  composer: Readonly<Ref<HTMLElement | null>>,
  options: { isComposing?: Readonly<Ref<boolean>>; onCancelled(): void },
) => void = unbuilt
