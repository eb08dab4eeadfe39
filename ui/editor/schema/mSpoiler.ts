import { Mark, mergeAttributes } from '@tiptap/core'
import { MarkName } from '../model/names.ts'

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    mSpoiler: {
      setSpoiler(): ReturnType
      toggleSpoiler(): ReturnType
      unsetSpoiler(): ReturnType
    }
  }
}

/** Text that is hidden until it is clicked. */
export const mSpoiler = Mark.create({
  name: MarkName.MSpoiler,
  /** Lets the right arrow key leave the spoiler at the end of a line. */
  exitable: true,
  /** The second element is part of the view, which ProseMirror parses while an input method composes text in it. */
  parseHTML: () => [{ tag: 'spoiler' }, { tag: '.spoiler__written' }],
  renderHTML: ({ HTMLAttributes }) => ['spoiler', mergeAttributes(HTMLAttributes), 0],
  addCommands() {
    return {
      setSpoiler:
        () =>
        ({ commands }) =>
          commands.setMark(this.name),
      toggleSpoiler:
        () =>
        ({ commands }) =>
          commands.toggleMark(this.name),
      unsetSpoiler:
        () =>
        ({ commands }) =>
          commands.unsetMark(this.name),
    }
  },
})
