import { useReactablesStore } from '#client/stores/reactables.ts'

/** Returns the text for an emoji where pictures can't be shown. */
export function emojiText(id: number | null) {
  const emoji = id === null ? null : useReactablesStore().getEmoji(id)
  if (!emoji) return ''
  return typeof emoji.kind === 'string' ? emoji.kind : `:${emoji.codename || emoji.name}:`
}
