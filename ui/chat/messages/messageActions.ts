import type { ComputedRef, MaybeRefOrGetter } from 'vue'
import type { ChatHandler } from '#client/chat/handler.ts'
import type { Message } from '#client/model/chat/message.ts'
import { unbuilt } from '../../unbuilt.ts'

/** What `HoverMenu` lists. */
export interface ActionOption {
  icon: string
  title: string
  variant?: 'danger'
  action(event: Event): void
}
export interface MessageAction extends ActionOption {
  name: 'react' | 'report' | 'edit' | 'delete'
  /** As a button beside the message, where it differs from the title in the menu. */
  buttonTitle?: string
  buttonClass?: 'animation-edit--hover' | 'animation-delete--hover'
}

/** One list, in its order, for the buttons beside a message and for its context menu. */
export const useMessageActions: (
  handler: MaybeRefOrGetter<ChatHandler>,
  message: MaybeRefOrGetter<Message>,
  open: { react(): void; edit(): void },
) => ComputedRef<MessageAction[]> = unbuilt
