import type * as P from '#protocol'
import type { ChatHandler } from '#client/chat/handler.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { DisplayElementBuilder as build } from '#ui/editor/convert/displayElementBuilder.ts'

/** Sends a pending message. The answer brings the stored one, which takes its place. */
export const deliver = (handler: ChatHandler, element: P.Display.Element) => async (pendingId: number) => {
  await handler.sendMessage(element)
  useChatStore().removePendingMessage(handler.identifier, pendingId)
}
function send(handler: ChatHandler, element: P.Display.Element, isQuiet: boolean) {
  const { identifier, newestId, newestTime } = handler
  const content = { element, isQuiet, writtenAfter: newestId, notBefore: newestTime }
  useChatStore().addPendingMessage(identifier, content, deliver(handler, element))
}
/** Sends, and shows the message at once as one that is under way. */
export const sendWithPending = (handler: ChatHandler, element: P.Display.Element) => send(handler, element, false)
/** Sends; only what could not be sent enters the list, with its error. */
export const sendQuietly = (handler: ChatHandler, element: P.Display.Element) => send(handler, element, true)

/** Puts texts one below the other. */
export const joinTexts = (...texts: (P.Display.Element | null)[]) =>
  build.createRoot(texts.flatMap(text => (text?.kind?.IsOfKind('Root') ? text.kind.value.values : [])))

/** Empty, with a line to write in. */
export const createEmptyDocument = () => build.createRoot([build.createBlock()])
export const createText = (text: string) => build.createRoot([build.createBlock([build.createText(text)])])
