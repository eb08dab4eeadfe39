const NUMBER = /^(\d+)[.)]$/
/** Matches a list number such as "a)" or "1.2.", which our lists don't support. */
const OTHER_NUMBER = /^[\da-z]+(\.[\da-z]+)*[.)]$/i

/**
 * Rebuilds lists that were copied from office programs. Some write each item as a paragraph that has a level and starts
 * with a bullet or number as text. Some web-based ones write each item as a list of its own.
 */
function rebuildLists(body: HTMLElement) {
  const lists = new Set<Element | null>()
  const createList = (tag: string) => {
    const list = body.ownerDocument.createElement(tag)
    lists.add(list)
    return list
  }
  /** Moves an item into the list before it, or into a new one. */
  const moveToList = (item: HTMLElement, level: number, number?: string) => {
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
    const markerElement = item.querySelector('[style*="mso-list:Ignore" i]')
    const marker = markerElement?.textContent.trim() ?? ''
    const number = NUMBER.exec(marker)?.[1]
    if (!level || !markerElement) continue
    if (!number && OTHER_NUMBER.test(marker)) {
      markerElement.replaceWith(`${marker} `)
      continue
    }
    markerElement.remove()
    moveToList(item, level, number)
  }
  const ALONE = '.ListContainerWrapper > :only-child > li[data-aria-level]:only-child'
  for (const item of body.querySelectorAll<HTMLElement>(ALONE)) {
    const number = item.closest('ol')?.start.toString()
    item.closest('.ListContainerWrapper')!.replaceWith(item)
    moveToList(item, Number(item.dataset.ariaLevel), number)
  }
}

/** Returns the element that contains the first words of an item. */
function firstLine(item: Element): Element {
  const first = [...item.childNodes].find(node => node.textContent?.trim())
  return first instanceof Element && first.matches('div, p, h1, h2, h3, h4, h5, h6') ? firstLine(first) : item
}

/**
 * Converts a list that isn't numbered from 1 to lines that start with their number, since sent lists always start at 1.
 */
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

/** Replaces the boxes of checklists, which are pictures, with characters, since messages have no checklists. */
function writeBoxes(body: HTMLElement) {
  for (const item of body.querySelectorAll('li[role=checkbox]')) {
    item.querySelector('img[aria-roledescription=checkbox]')?.remove()
    firstLine(item).prepend(item.ariaChecked === 'true' ? '☑ ' : '☐ ')
  }
}

/**
 * Replaces the bullets of slides, which are letters in a symbol font, and adds the missing space after bullets and
 * numbers.
 */
function writeSlideMarkers(body: HTMLElement) {
  for (const markerElement of body.querySelectorAll('[style*="mso-special-format" i]')) {
    const marker = markerElement.textContent.trim()
    if (OTHER_NUMBER.test(marker)) markerElement.replaceWith(`${marker} `)
    else if (marker.length === 1) markerElement.replaceWith('• ')
  }
}

export function normalizeLists(body: HTMLElement) {
  writeBoxes(body)
  writeSlideMarkers(body)
  rebuildLists(body)
  // Some programs put a nested list after its item instead of into it.
  for (const inner of body.querySelectorAll(':is(ol, ul) > :is(ol, ul)')) inner.previousElementSibling?.append(inner)
  for (const list of body.querySelectorAll('ol')) writeNumbers(list)
}
