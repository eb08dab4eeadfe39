import type { JSONContent } from '@tiptap/core'
import { type Component, type FunctionalComponent, h, type VNodeChild } from 'vue'
import Link from '#ui/kit/type/Link.vue'
import { toSafeHref } from '../links.ts'
import { MarkName, NodeName } from '../model/names.ts'
import { chosenStyleAttributes } from '../schema/chosenStyleAttributes.ts'
import CustomEmojiComponent from '../views/CustomEmojiComponent.vue'
import MentionComponent from '../views/MentionComponent.vue'
import MImageComponent from '../views/MImageComponent.vue'
import Spoiler from '../views/Spoiler.vue'
import StandardEmojiComponent from '../views/StandardEmojiComponent.vue'
import TaggedGroupComponent from '../views/TaggedGroupComponent.vue'
import UnsupportedElementComponent from '../views/UnsupportedElementComponent.vue'
import { copyShownText } from './copyShownText.ts'
import ToggleList from './ToggleList.vue'

type Mark = NonNullable<JSONContent['marks']>[number]
type Draw = (node: JSONContent) => VNodeChild

const within =
  (tag: string, className?: string): Draw =>
  node =>
    h(tag, { class: className }, drawAll(node.content))
/** Renders a block whose bar or bullets are on the side where its text starts. */
const sided =
  (tag: string, className?: string): Draw =>
  node =>
    h(tag, { class: className, dir: 'auto' }, drawAll(node.content))
const textBlock =
  (tag: string): Draw =>
  ({ content }) =>
    h(tag, content?.length ? drawAll(content) : h('br'))
/** Renders a node with the component of the editor, which needs only the node. */
const view =
  (component: Component): Draw =>
  ({ attrs = {} }) =>
    h(component, { node: { attrs } })

const NODES: Record<NodeName, Draw | null> = {
  [NodeName.Paragraph]: textBlock('p'),
  [NodeName.Heading]: node => textBlock(`h${node.attrs?.level}`)(node),
  [NodeName.BlockQuote]: sided('blockquote', 'de-blockquote'),
  [NodeName.BulletList]: within('ul', 'de-unordered-list'),
  [NodeName.OrderedList]: within('ol', 'de-ordered-list'),
  [NodeName.ListItem]: sided('li'),
  [NodeName.CodeBlock]: node => h('pre', { class: 'de-code-block' }, [within('code')(node)]),
  [NodeName.Details]: ({ content: [summary, body] = [] }) =>
    h(ToggleList, null, { summary: () => drawAll(summary?.content), default: () => drawAll(body?.content) }),
  [NodeName.Text]: ({ text }) => text,
  [NodeName.CustomEmoji]: view(CustomEmojiComponent),
  [NodeName.StandardEmoji]: view(StandardEmojiComponent),
  [NodeName.Mention]: view(MentionComponent),
  [NodeName.TaggedGroup]: view(TaggedGroupComponent),
  [NodeName.MImage]: view(MImageComponent),
  [NodeName.UnsupportedElement]: view(UnsupportedElementComponent),
  // Rendered with their toggle list.
  [NodeName.DetailsSummary]: null,
  [NodeName.DetailsContent]: null,
  // Opened documents never contain these.
  [NodeName.BlockPlaceholder]: null,
  [NodeName.Link]: null,
  [NodeName.TaggedPost]: null,
}

type Wrap = (inner: () => VNodeChild[], attrs: NonNullable<Mark['attrs']>) => VNodeChild
const wrapIn =
  (tag: string, className?: string): Wrap =>
  inner =>
    h(tag, { class: className }, inner())

const MARKS: Record<MarkName, Wrap> = {
  [MarkName.Bold]: wrapIn('strong'),
  [MarkName.Italic]: wrapIn('em'),
  [MarkName.Strike]: wrapIn('s'),
  [MarkName.Underline]: wrapIn('u'),
  [MarkName.Subscript]: wrapIn('sub'),
  [MarkName.Superscript]: wrapIn('sup'),
  [MarkName.Code]: wrapIn('code', 'de-code'),
  [MarkName.MSpoiler]: inner => h(Spoiler, null, inner),
  [MarkName.TextStyle]: (inner, { color, backgroundColor, fontFamily }) =>
    h(
      'span',
      {
        style: { color, backgroundColor, fontFamily },
        ...chosenStyleAttributes({ color, backgroundColor, fontFamily }),
      },
      inner(),
    ),
  [MarkName.Link]: (inner, { href }) => {
    const address = toSafeHref(href)
    return address ? h(Link, { class: 'de-link', href: address }, inner) : inner()
  },
}

const sameMark = (a?: Mark, b?: Mark) => a?.type === b?.type && JSON.stringify(a?.attrs) === JSON.stringify(b?.attrs)

/**
 * Renders nodes with their marks, of which the last is the outermost. Adjacent nodes with the same mark share its
 * element, so that a spoiler opens as a whole.
 */
function drawAll(content: JSONContent[] = []): VNodeChild[] {
  const drawn: VNodeChild[] = []
  for (let from = 0, to = 0; from < content.length; from = to) {
    const mark = content[from]!.marks?.at(-1)
    while (to < content.length && sameMark(mark, content[to]!.marks?.at(-1))) to++
    const nodes = content.slice(from, to)
    if (!mark) drawn.push(...nodes.map(node => NODES[node.type as NodeName]?.(node)))
    else {
      const inner = () => drawAll(nodes.map(node => ({ ...node, marks: node.marks!.slice(0, -1) })))
      drawn.push(MARKS[mark.type as MarkName]?.(inner, mark.attrs ?? {}) ?? inner())
    }
  }
  return drawn
}

/**
 * Renders a document as the editor would. Most messages are only read, and an editor for each of them would be too
 * slow.
 */
export const ReadOnlyContent: FunctionalComponent<{ doc: JSONContent }> = ({ doc }) =>
  h('div', { class: 'tiptap ProseMirror', onCopy: copyShownText }, drawAll(doc.content))
ReadOnlyContent.props = ['doc']
