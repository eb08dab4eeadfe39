import mitt from 'mitt'
import { onMounted, onUnmounted } from 'vue'

interface Clicked {
  nodeId: string
  /** Where the caret goes. */
  index: number
}
interface Option {
  nodeId: string
  option: string
}
type LookEditorEvents = {
  NUMBER_INPUT_CLICK: Clicked
  TEXT_INPUT_CLICK: Clicked
  TEXT_AREA_CLICK: Clicked
  SELECT_TRIGGER_CLICK: { nodeId: string }
  SELECT_OPTION_CLICK: Option
  SELECT_OPTION_POINTER_ENTER: Option
}

/** Tells the page's own inputs what was clicked on the canvas. */
export const lookEditorBus = mitt<LookEditorEvents>()

/** Listens while the component is mounted. */
export function useLookEditorBusListener<Name extends keyof LookEditorEvents>(
  event: Name,
  handler: (happened: LookEditorEvents[Name]) => void,
) {
  onMounted(() => lookEditorBus.on(event, handler))
  onUnmounted(() => lookEditorBus.off(event, handler))
}
