import * as P from '#protocol'

const { Element, ElementKind, Elements, Link, Mention } = P.Display

const text = (value: string) => new P.TorvelRuntime.TorvelString(value)
const element = (kind: P.Display.ElementKind) => new Element({ kind })
const plain = (value: string) => element(ElementKind.Text(text(value)))
const block = (line: string, idOf: IdOf) => element(ElementKind.Block(new Elements(inline(line, idOf))))

/** Returns the account ID for a `@name`. */
type IdOf = (name: string) => number

const marks = {
  '**': ElementKind.Bold,
  '~~': ElementKind.Strikethrough,
  '||': ElementKind.Spoiler,
  _: ElementKind.Italic,
}
const INLINE = /(\*\*|~~|\|\||_)(.+?)\1|`(.+?)`|\[(.+?)\]\((.+?)\)|@(\w+)/g

function inline(line: string, idOf: IdOf) {
  const elements: P.Display.Element[] = []
  let end = 0
  for (const match of line.matchAll(INLINE)) {
    const [whole, mark, marked, code, title, url, name] = match
    if (match.index > end) elements.push(plain(line.slice(end, match.index)))
    end = match.index + whole.length
    if (mark) elements.push(element(marks[mark as '_'](new Elements([plain(marked!)]))))
    else if (code) elements.push(element(ElementKind.InlineCode(text(code))))
    else if (url)
      elements.push(element(ElementKind.Link(new Link(new P.Display.Url(url), new P.Display.Title(title!)))))
    else elements.push(mention(idOf(name!)))
  }
  if (end < line.length) elements.push(plain(line.slice(end)))
  return elements
}

function mention(accountId: number) {
  const typeId = new P.Torvel.TypeId(new P.Account.Profile().Id())
  return element(ElementKind.Mention(new Mention({ typeId, entityId: new P.Id.AccountId(accountId) })))
}

const lists = [
  { start: /^- /, kind: ElementKind.UnorderedList },
  { start: /^\d\. /, kind: ElementKind.OrderedList },
  { start: /^> /, kind: ElementKind.BlockQuotes },
]

/**
 * Converts a marked-up text to rich text: **bold**, _italic_, ~~struck~~, ||spoiler||, `code`, [title](url), @name,
 * lists, > quotes.
 */
export function richText(source: string, idOf: IdOf) {
  const elements: P.Display.Element[] = []
  let open: { start: RegExp; items: P.Display.Elements } | undefined
  for (const line of source.split('\n')) {
    const list = lists.find(({ start }) => start.test(line))
    const item = block(list ? line.replace(list.start, '') : line, idOf)
    if (!list) {
      elements.push(item)
      open = undefined
    } else if (open?.start === list.start) open.items.add(item)
    else {
      open = { start: list.start, items: new Elements([item]) }
      elements.push(element(list.kind(open.items)))
    }
  }
  return element(ElementKind.Root(new Elements(elements)))
}
