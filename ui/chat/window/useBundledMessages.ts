import type { ComputedRef, Ref } from 'vue'
import type { ChatMessageBase } from '#client/model/chat/message.ts'
import { unbuilt } from '../../unbuilt.ts'
import type { MessagesByDate } from './bundleMessages.ts'

export const useBundledMessages: (messages: Readonly<Ref<readonly ChatMessageBase[]>>) => {
  bundledMessages: ComputedRef<MessagesByDate[]>
} = unbuilt
