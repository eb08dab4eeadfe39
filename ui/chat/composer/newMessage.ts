import type * as P from '#protocol'
import type { ChatHandler } from '#client/chat/handler.ts'
import { unbuilt } from '../../unbuilt.ts'

/** Sends, and shows the message at once as one that is under way. */
export const sendWithPending: (handler: ChatHandler, element: P.Display.Element) => void = unbuilt

/** Sends; only what could not be sent enters the list, with its error. */
export const sendQuietly: (handler: ChatHandler, element: P.Display.Element) => void = unbuilt

/** Empty, with a line to write in. */
export const createEmptyDocument: () => P.Display.Element = unbuilt
