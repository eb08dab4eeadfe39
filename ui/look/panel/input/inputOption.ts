import type { InputState } from '../../values/inputState.ts'
import { injectSidebarContext } from '../sidebar.ts'

/** One member of what is known of the selected box's input. The others stay, whatever became of them meanwhile. */
export const useInputOption = <State extends InputState, Name extends keyof State & string>(name: Name) =>
  injectSidebarContext().nodeField<State[Name]>(
    ({ inputState }) => (inputState as State)[name],
    (node, value) => {
      node.inputState = { ...(node.inputState as State), [name]: value }
    },
  )
