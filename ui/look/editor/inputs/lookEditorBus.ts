import mitt from 'mitt'
import { onBeforeUnmount, onMounted } from 'vue'

export interface Caret {
  nodeId: string
  caretIndex: number
  /** The other end of the selection. */
  from: number
}
interface Option {
  nodeId: string
  option: string
  /** Index of the option, set only if an earlier one has the same text. */
  index?: number
}
interface Events extends Record<string | symbol, unknown> {
  NUMBER_INPUT_CLICK: Caret
  TEXT_INPUT_CLICK: Caret
  TEXT_AREA_CLICK: Caret
  SELECT_TRIGGER_CLICK: { nodeId: string }
  SELECT_OPTION_CLICK: Option
  SELECT_OPTION_POINTER_ENTER: Option
}

/** Notifies the hidden inputs of pointer events on their pictures on the canvas. */
export const lookEditorBus = mitt<Events>()

/** Listens to the events of one box while the component is mounted. */
export function useLookEditorBusListener<Name extends keyof Events & string>(
  name: Name,
  nodeId: string,
  handler: (event: Events[Name]) => void,
) {
  const listener = (event: Events[Name]) => {
    if ((event as { nodeId: string }).nodeId === nodeId) handler(event)
  }
  onMounted(() => lookEditorBus.on(name, listener))
  onBeforeUnmount(() => lookEditorBus.off(name, listener))
}
