import type { InputState } from '../../values/inputState.ts'
import { injectSidebarContext } from '../sidebar.ts'

/** Creates a field for one option of the selected box's input. All other options keep their current values. */
export const useInputOption = <State extends InputState, Name extends keyof State & string>(name: Name) =>
  injectSidebarContext().nodeField<State[Name]>(
    ({ inputState }) => (inputState as State)[name],
    (node, value) => {
      node.inputState = { ...(node.inputState as State), [name]: value }
    },
  )
