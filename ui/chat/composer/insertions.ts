import type { Editor } from '@tiptap/core'
import { t } from '#ui/kit/i18n/i18n.ts'
import { addPhoto } from '#ui/editor/slash/items.ts'

const add = (item: string) => t('actions.add.item', { item })

/** Content other than text that every composer can insert. Other components request it with the event. */
export const INSERTIONS = [
  {
    name: 'emoji',
    icon: 'face-smile-plus',
    title: add(t('terms.emoji.single')),
    event: 'MESSAGE_COMPOSER_TRIGGER_EMOJIS',
    run: (editor: Editor) => void editor.commands.requestEmojiSelection(),
  },
  {
    name: 'photo',
    icon: 'camera',
    title: add('Photo'),
    event: 'MESSAGE_COMPOSER_TRIGGER_IMAGES',
    run: (editor: Editor) => void addPhoto(editor),
  },
  {
    name: 'gif',
    icon: 'gif',
    title: add('Gif'),
    event: 'MESSAGE_COMPOSER_TRIGGER_GIFS',
    run: (editor: Editor) => void editor.commands.requestGifSelection(),
  },
] as const
