import { Extension } from '@tiptap/core'
import { liftTarget } from '@tiptap/pm/transform'
import { NodeName } from '../model/names.ts'

/** Takes blocks out of a quote unchanged. Tiptap would take a line out of its list first. */
export const quotes = Extension.create({
  name: 'quotes',
  addCommands: () => ({
    toggleBlockquote:
      () =>
      ({ commands, dispatch, tr }) => {
        const { $from, $to } = tr.selection
        const range = $from.blockRange($to, ({ type }) => type.name === NodeName.BlockQuote)
        const target = range && liftTarget(range)
        if (target === null) return commands.toggleWrap(NodeName.BlockQuote)
        if (dispatch) tr.lift(range!, target)
        return true
      },
  }),
})
