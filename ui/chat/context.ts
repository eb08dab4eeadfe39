import type { Editor } from '@tiptap/core'
import { type ComputedRef, type InjectionKey, inject, type Ref, type ShallowRef } from 'vue'
import type * as P from '#protocol'
import type { ChatHandler } from '#client/chat/handler.ts'
import type { ChatMessageBase } from '#client/model/chat/message.ts'
import type { Drawing } from './window/drawing.ts'
import type { SelectedParts } from './window/selection.ts'
import type { WritersPlace } from './window/writersPlace.ts'

export interface ChatWindowInput {
  /** The message that the route names. */
  centerOn: Readonly<Ref<number | null>>
  handler: Readonly<Ref<ChatHandler>>
  scrollWindow: Readonly<Ref<HTMLElement | null>>
}

/** What everything inside a chat window shares. */
export interface ChatWindowContext {
  handler: ChatWindowInput['handler']
  scrollWindow: ChatWindowInput['scrollWindow']
  windowSize: Ref<number>
  /** The lowest and the highest id that is shown. */
  window: ComputedRef<{ from: number; to: number }>
  messages: ComputedRef<ChatMessageBase[]>
  hasDoneInitialLoad: ComputedRef<boolean>
  /** Why the chat could not be loaded; `retryInitialLoad` tries again. */
  loadError: Ref<string | null>
  focusedMessage: ComputedRef<number | null>
  drawing: Drawing
  selectedParts: SelectedParts
  showScrollToButton: Ref<boolean>
  showNewMessageButton: Ref<boolean>
  /** The new message that the active profile has begun, as it is kept. */
  draft: ComputedRef<P.Display.Element | null>
  /** Null deletes the draft. */
  setDraft(element: P.Display.Element | null): void
  /** Of the composer that is open. Only composers write it. */
  editor: ShallowRef<Editor | null>
  /** Null but while the window changes its width. */
  writersPlace: Readonly<ShallowRef<WritersPlace | null>>
  scrollToBottom(): Promise<void>
  loadMoreMessages(): Promise<void>
  retryInitialLoad(): Promise<void>
}

export const CHAT_CONTEXT_KEY: InjectionKey<ChatWindowContext> = Symbol('CHAT_CONTEXT_KEY')

/** Null outside a chat window. */
export const injectChatWindowContext = () => inject(CHAT_CONTEXT_KEY, null)
