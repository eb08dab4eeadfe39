import { h, type VNodeChild } from 'vue'
import { settings, urlOnHost } from '#client/settings.ts'
import { gifMediaUrl } from '../gifPicker/gifMediaUrl.ts'
import { BlockIdentifier as Id } from '../model/names.ts'

const list = (tag: 'ol' | 'ul', name: string, items: string[]) =>
  h(
    tag,
    { class: name },
    items.map(item => h('li', item)),
  )
const picture = (name: string, src: string) => h('img', { class: name, src, alt: '', referrerpolicy: 'no-referrer' })

/** Sample content for the preview of each block. */
export const SAMPLES: Record<Id, () => VNodeChild> = {
  [Id.Blockquote]: () => h('blockquote', { class: 'de-blockquote' }, 'This is a quote'),
  [Id.BulletedList]: () => list('ul', 'de-unordered-list', ['Bread', 'Eggs', 'Milk']),
  [Id.CodeBlock]: () => h('pre', { class: 'de-code-block' }, h('code', 'if (x < 2) {\n  jump()\n}')),
  [Id.Details]: () =>
    h('div', { class: 'de-details is-open' }, [
      h('button', { type: 'button', tabindex: -1 }),
      h('div', [
        h('summary', { class: 'de-details-summary' }, 'View More'),
        h('div', { class: 'de-details-content' }, 'I was hidden!'),
      ]),
    ]),
  [Id.Emoji]: () => '😍\u00a0❤️\u00a0😂',
  [Id.Gif]: () => picture('command-list-preview__gif', gifMediaUrl(settings.sampleGif)),
  [Id.HeadingOne]: () => h('h1', 'Title'),
  [Id.HeadingTwo]: () => h('h2', 'Chapter 1'),
  [Id.HeadingThree]: () => h('h3', 'Section 1.1'),
  [Id.Image]: () => picture('command-list-preview__image', urlOnHost(settings.assetHost, settings.samplePicture)),
  [Id.NumberedList]: () => list('ol', 'de-ordered-list', ['George', 'John', 'Thomas', 'James']),
  [Id.Text]: () => 'Call me Ishmael. Some years ago...',
}
