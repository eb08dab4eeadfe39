import type * as P from '#protocol'
import type { ChatHandler } from '#client/chat/handler.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { DisplayElementBuilder as build } from '#ui/editor/convert/displayElementBuilder.ts'

const contentOf = ({ newestId, newestTime }: ChatHandler, element: P.Display.Element) => ({
  // By the time of a failure, another profile may be active.
  accountId: useAccountStore().activeAccount?.torvelId,
  element,
  writtenAfter: newestId,
  notBefore: newestTime,
})

/** Sends, and shows the message at once as one that is under way. */
export function sendWithPending(handler: ChatHandler, element: P.Display.Element) {
  const content = contentOf(handler, element)
  useChatStore().addPendingMessage(handler.identifier, content, () => handler.sendMessage(element))
}

/** Sends; only what could not be sent enters the list, with its error. */
export function sendQuietly(handler: ChatHandler, element: P.Display.Element) {
  const content = contentOf(handler, element)
  handler.sendMessage(element).catch(error => {
    useChatStore().addPendingMessage(handler.identifier, content, () => Promise.reject(error))
  })
}

/** One below the other. */
export const joinTexts = (...texts: (P.Display.Element | null)[]) =>
  build.createRoot(texts.flatMap(text => (text?.kind?.IsOfKind('Root') ? text.kind.value.values : [])))

/** Empty, with a line to write in. */
export const createEmptyDocument = () => build.createRoot([build.createBlock()])
