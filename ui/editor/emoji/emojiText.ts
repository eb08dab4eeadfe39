import { useReactablesStore } from '#client/stores/reactables.ts'

/** What stands for an emoji where there are no pictures. */
export function emojiText(id: number | null) {
  const emoji = id === null ? null : useReactablesStore().getEmoji(id)
  if (!emoji) return ''
  return typeof emoji.kind === 'string' ? emoji.kind : `:${emoji.codename || emoji.name}:`
}
