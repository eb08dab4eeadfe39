import { computed, type MaybeRefOrGetter, ref, toValue } from 'vue'
import * as P from '#protocol'
import type { ChatHandler } from '#client/chat/handler.ts'
import type { Message } from '#client/model/chat/message.ts'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import { type TextKeyIn, t } from '#ui/kit/i18n/i18n.ts'
import { openConfirmDelete } from '#ui/kit/prompts/openConfirmDelete.ts'
import ReportingController from '#ui/kit/reporting/ReportingController.vue'
import { useMessagePermissions } from './permissions.ts'

/** Entry of a `HoverMenu`. */
export interface ActionOption {
  icon: string
  title: string
  variant?: 'danger'
  action(event: Event): void
}
interface MessageAction extends ActionOption {
  /** Title of the button beside the message, if it differs from the menu's. */
  buttonTitle?: string
  buttonClass?: 'animation-edit--hover' | 'animation-delete--hover'
}

const titleOf = (action: TextKeyIn<'actions', '.item'>) =>
  t(`actions.${action}.item`, { item: t('terms.message.single') })
/** Translated once for all messages. */
const TITLES = {
  react: titleOf('react'),
  report: titleOf('report'),
  edit: titleOf('edit'),
  delete: titleOf('delete'),
}

/**
 * Returns the actions for the buttons beside a message and for its context menu. `isReacting` opens the reaction
 * picker.
 */
export function useMessageActions(
  handler: MaybeRefOrGetter<ChatHandler>,
  message: MaybeRefOrGetter<Message>,
  edit: () => void,
) {
  const { isMe, canEditMessages, canDeleteMessages } = useMessagePermissions(handler, message)
  const isReacting = ref(false)

  function report() {
    const { torvelAccountId } = toValue(message)
    useAppLayoutStore().setOverlay(ReportingController, {
      entity: P.Moderation.Entity.AccountId(torvelAccountId),
      location: P.Moderation.Location.AccountId(torvelAccountId),
    })
  }
  function askToDelete() {
    const [chat, { torvelId }] = [toValue(handler), toValue(message)]
    openConfirmDelete(TITLES.delete, 'Are you sure you want to delete this message?', close => {
      chat.deleteMessage(torvelId)
      close()
    })
  }

  const actions = computed(() => {
    const possible: (MessageAction | false)[] = [
      {
        icon: 'face-smile-plus',
        title: t('actions.react.simple'),
        buttonTitle: TITLES.react,
        action: () => (isReacting.value = !isReacting.value),
      },
      !isMe.value && { icon: 'flag', title: TITLES.report, action: report },
      canEditMessages.value && {
        icon: 'pencil',
        title: TITLES.edit,
        buttonClass: 'animation-edit--hover',
        action: edit,
      },
      canDeleteMessages.value && {
        icon: 'trash',
        title: TITLES.delete,
        variant: 'danger',
        buttonClass: 'animation-delete--hover',
        action: askToDelete,
      },
    ]
    return possible.filter(action => action !== false)
  })
  return { actions, isReacting }
}
