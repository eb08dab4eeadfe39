import type * as P from '#protocol'
import type { ChatHandler } from '#client/chat/handler.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { DisplayElementBuilder as build } from '#ui/editor/convert/displayElementBuilder.ts'

/** Returns a function that sends a message and removes its pending copy, which the stored message replaces. */
export const createSendTask = (handler: ChatHandler, element: P.Display.Element) => async (pendingId: number) => {
  await handler.sendMessage(element)
  useChatStore().removePendingMessage(handler.identifier, pendingId)
}
function send(handler: ChatHandler, element: P.Display.Element, isHiddenWhilePending: boolean) {
  const { identifier, newestId, newestTime } = handler
  const content = { element, isHiddenWhilePending, writtenAfter: newestId, earliestDate: newestTime }
  useChatStore().addPendingMessage(identifier, content, createSendTask(handler, element))
}
/** Sends a message and shows it as pending at once. */
export const sendWithPending = (handler: ChatHandler, element: P.Display.Element) => send(handler, element, false)
/** Sends a message that is shown only once it's stored or if sending fails. */
export const sendWithoutPending = (handler: ChatHandler, element: P.Display.Element) => send(handler, element, true)

/** Joins texts into one document, one below the other. */
export const joinTexts = (...texts: (P.Display.Element | null)[]) =>
  build.createRoot(texts.flatMap(text => (text?.kind?.IsOfKind('Root') ? text.kind.value.values : [])))

/** Returns a document with one empty line. */
export const createEmptyDocument = () => build.createRoot([build.createBlock()])
export const createText = (text: string) => build.createRoot([build.createBlock([build.createText(text)])])
