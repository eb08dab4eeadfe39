import type { JSONContent } from '@tiptap/core'
import type * as P from '#protocol'
import { useAccountStore } from '#client/stores/account.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { openDocument } from '../convert/openDocument.ts'
import { emojiText } from '../emoji/emojiText.ts'
import { getNumericNodeAttribute } from '../model/document.ts'
import { MarkName, NodeName } from '../model/names.ts'

type ToText = (node: JSONContent) => string | undefined
const NODE_TEXTS: Partial<Record<string, ToText>> = {
  [NodeName.Text]: ({ text, marks }) => (marks?.some(({ type }) => type === MarkName.MSpoiler) ? 'Spoiler' : text),
  [NodeName.CustomEmoji]: node => emojiText(getNumericNodeAttribute(node, 'emojiId')),
  [NodeName.StandardEmoji]: ({ attrs }) => attrs?.emojiName,
  [NodeName.Mention]: node => useAccountStore().getProfile(getNumericNodeAttribute(node, 'id') ?? -1)?.name,
  [NodeName.TaggedGroup]: node => useGroupStore().getGroupProfile(getNumericNodeAttribute(node, 'groupId') ?? -1)?.name,
  [NodeName.MImage]: () => 'Image',
}
const LINE_NODES = new Set<string | undefined>([
  NodeName.Paragraph,
  NodeName.Heading,
  NodeName.CodeBlock,
  NodeName.DetailsSummary,
])

function linesIn(node: JSONContent): string[] {
  const { content = [], type } = node
  if (!LINE_NODES.has(type)) return content.length ? content.flatMap(linesIn) : [NODE_TEXTS[type!]?.(node) ?? '']
  return [content.map(part => NODE_TEXTS[part.type!]?.(part) ?? '').join('')]
}

/** Returns a text as screen readers announce it, without the content of spoilers. */
export const announcementText = (element: P.Display.Element) =>
  linesIn(openDocument(element)!)
    .filter(line => line.trim())
    .join('\n')
