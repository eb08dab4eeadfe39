import type { Editor } from '@tiptap/core'
import { type ComputedRef, type InjectionKey, inject, type Ref, type ShallowRef } from 'vue'
import type * as P from '#protocol'
import type { ChatHandler } from '#client/chat/handler.ts'
import type { ChatMessageBase } from '#client/model/chat/message.ts'
import type { FocusSnapshot } from './window/focusTransfer.ts'
import type { RenderScheduler } from './window/renderScheduler.ts'
import type { SelectedParts } from './window/selection.ts'

export interface ChatWindowInput {
  /** ID of the message that the route links to. */
  centerOn: Readonly<Ref<number | null>>
  handler: Readonly<Ref<ChatHandler>>
  scrollWindow: Readonly<Ref<HTMLElement | null>>
}

/** State and actions shared by the components of a chat window. */
export interface ChatWindowContext {
  handler: ChatWindowInput['handler']
  scrollWindow: ChatWindowInput['scrollWindow']
  windowSize: Ref<number>
  /** Lowest and highest ID of the shown messages. */
  window: ComputedRef<{ from: number; to: number }>
  messages: ComputedRef<ChatMessageBase[]>
  hasDoneInitialLoad: ComputedRef<boolean>
  /** Error message of a failed initial load; `retryInitialLoad` tries again. */
  loadError: Ref<string | null>
  focusedMessage: ComputedRef<number | null>
  /** ID of the message whose reaction picker is open. */
  reactingTo: Ref<number | null>
  renderScheduler: RenderScheduler
  selectedParts: SelectedParts
  showScrollToButton: Ref<boolean>
  showNewMessageButton: Ref<boolean>
  /** Saved draft of the active profile's new message. */
  draft: ComputedRef<P.Display.Element | null>
  /** Null deletes the draft. */
  setDraft(element: P.Display.Element | null): void
  /** Editor of the open composer. Only composers set it. */
  editor: ShallowRef<Editor | null>
  /** Focus and caret while the layout switches between wide and narrow windows; otherwise null. */
  focusSnapshot: Readonly<ShallowRef<FocusSnapshot | null>>
  scrollToBottom(): Promise<void>
  loadMoreMessages(): Promise<void>
  retryInitialLoad(): Promise<void>
}

export const CHAT_CONTEXT_KEY: InjectionKey<ChatWindowContext> = Symbol('CHAT_CONTEXT_KEY')

/** Returns the context of the surrounding chat window, or null outside of one. */
export const injectChatWindowContext = () => inject(CHAT_CONTEXT_KEY, null)
