const NUMBER = /^(\d+)[.)]$/
/** A number such as "a)" or "1.2.", which no list of ours can draw. */
const OTHER_NUMBER = /^[\da-z]+(\.[\da-z]+)*[.)]$/i

/**
 * Some office programs write each item as a paragraph with its level, which begins with a drawn bullet or number, and
 * some on the web as a list of its own. They become lists again.
 */
function gatherItems(body: HTMLElement) {
  const lists = new Set<Element | null>()
  const createList = (tag: string) => {
    const list = body.ownerDocument.createElement(tag)
    lists.add(list)
    return list
  }
  /** An item goes into the list before it. */
  const gather = (item: HTMLElement, level: number, number?: string) => {
    const tag = number ? 'OL' : 'UL'
    const before = item.previousElementSibling
    let list = lists.has(before) ? before : null
    for (let depth = 1; list && depth < level; depth++) {
      const outer: Element = list.lastElementChild!
      if (!lists.has(outer.lastElementChild)) outer.append(createList(tag))
      list = outer.lastElementChild
    }
    if (list?.tagName !== tag) {
      const next = createList(tag)
      if (number) next.setAttribute('start', number)
      if (list) list.after(next)
      else item.before(next)
      list = next
    }
    const entry = body.ownerDocument.createElement('li')
    entry.append(...item.childNodes)
    list.append(entry)
    item.remove()
  }

  for (const item of body.querySelectorAll<HTMLElement>('p[style*="mso-list"]')) {
    const level = Number(/mso-list:[^;]*\blevel(\d+)/i.exec(item.getAttribute('style')!)?.[1])
    const drawn = item.querySelector('[style*="mso-list:Ignore" i]')
    const sign = drawn?.textContent.trim() ?? ''
    const number = NUMBER.exec(sign)?.[1]
    if (!level || !drawn) continue
    if (!number && OTHER_NUMBER.test(sign)) {
      drawn.replaceWith(`${sign} `)
      continue
    }
    drawn.remove()
    gather(item, level, number)
  }
  const ALONE = '.ListContainerWrapper > :only-child > li[data-aria-level]:only-child'
  for (const item of body.querySelectorAll<HTMLElement>(ALONE)) {
    const number = item.closest('ol')?.start.toString()
    item.closest('.ListContainerWrapper')!.replaceWith(item)
    gather(item, Number(item.dataset.ariaLevel), number)
  }
}

/** Where the first words of an item stand. */
function firstLine(item: Element): Element {
  const first = [...item.childNodes].find(node => node.textContent?.trim())
  return first instanceof Element && first.matches('div, p, h1, h2, h3, h4, h5, h6') ? firstLine(first) : item
}

/** What is sent counts every list from 1. The items of one that counts otherwise become lines that begin with their number. */
function writeNumbers(list: HTMLOListElement) {
  const items = [...list.children].filter(item => item instanceof HTMLLIElement)
  let next = list.start
  const numbers = items.map(item => {
    const number = item.hasAttribute('value') ? item.value : next
    next = number + 1
    return number
  })
  if (numbers.every((number, i) => number === i + 1)) return
  for (const [i, item] of items.entries()) {
    firstLine(item).prepend(`${numbers[i]}. `)
    const line = item.ownerDocument.createElement('div')
    line.append(...item.childNodes)
    item.replaceWith(line)
  }
  list.replaceWith(...list.childNodes)
}

/** There are no checklists: their boxes, which come as pictures, are written. */
function writeBoxes(body: HTMLElement) {
  for (const item of body.querySelectorAll('li[role=checkbox]')) {
    item.querySelector('img[aria-roledescription=checkbox]')?.remove()
    firstLine(item).prepend(item.ariaChecked === 'true' ? '☑ ' : '☐ ')
  }
}

/** Slides draw a bullet as a letter of a font of signs, and put no blank behind it or a number. */
function writeSlideSigns(body: HTMLElement) {
  for (const drawn of body.querySelectorAll('[style*="mso-special-format" i]')) {
    const sign = drawn.textContent.trim()
    if (OTHER_NUMBER.test(sign)) drawn.replaceWith(`${sign} `)
    else if (sign.length === 1) drawn.replaceWith('• ')
  }
}

export function mendLists(body: HTMLElement) {
  writeBoxes(body)
  writeSlideSigns(body)
  gatherItems(body)
  // Some programs put an inner list behind its item, in place of into it.
  for (const inner of body.querySelectorAll(':is(ol, ul) > :is(ol, ul)')) inner.previousElementSibling?.append(inner)
  for (const list of body.querySelectorAll('ol')) writeNumbers(list)
}
