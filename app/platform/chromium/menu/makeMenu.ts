import type { Entry } from './entries.ts'

/**
 * Runs in the page. Returns a function that opens a context menu at a point.
 * The menu never takes the focus, so the field below keeps its focus and selection. While the menu is open, it receives
 * all mouse and keyboard events before the page's listeners, and stops them.
 */
export function makeMenu(style: string) {
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(style)

  let host: HTMLElement | undefined
  let root: ShadowRoot
  let menu: HTMLElement
  let items = new Map<Element, Entry>()
  let active: Element | undefined
  let start = { x: 0, y: 0 }
  /** Whether releasing the button chooses an item. Releasing the press that opened the menu must not do so. */
  let isPressed = false

  const make = (role: string, parent: ParentNode) => {
    const element = document.createElement('div')
    element.role = role
    parent.append(element)
    return element
  }

  function open(groups: Entry[][], x: number, y: number) {
    close()
    host = document.createElement('div')
    host.popover = 'manual'
    root = host.attachShadow({ mode: 'closed' })
    root.adoptedStyleSheets = [sheet]
    menu = make('menu', root)
    for (const group of groups) {
      const part = make('group', menu)
      for (const entry of group) {
        const item = make('menuitem', part)
        const keys = document.createElement('span')
        keys.textContent = entry.keys ?? ''
        item.append(entry.label, keys)
        item.ariaDisabled = String(!!entry.isOff)
        items.set(item, entry)
      }
    }
    document.body.append(host)
    host.showPopover()
    const { width, height } = menu.getBoundingClientRect()
    menu.style.left = `${Math.max(0, x + width > innerWidth ? x - width : x)}px`
    menu.style.top = `${Math.max(0, Math.min(y, innerHeight - height))}px`
    start = { x, y }
    isPressed = false
  }

  function close() {
    host?.remove()
    host = active = undefined
    items = new Map()
  }

  function activate(item?: Element) {
    active?.classList.remove('active')
    active = item
    active?.classList.add('active')
    active?.scrollIntoView({ block: 'nearest' })
  }

  function choose(item?: Element) {
    const entry = item && items.get(item)
    if (!entry) return
    close()
    entry.choose()
  }

  const usable = '[aria-disabled=false]'
  const placeAt = (event: MouseEvent) => root.elementFromPoint(event.clientX, event.clientY)
  const itemAt = (event: MouseEvent) => placeAt(event)?.closest(usable) ?? undefined
  const step = (by: 1 | -1) => {
    const open = [...menu.querySelectorAll(usable)]
    const from = active ? open.indexOf(active) : by > 0 ? -1 : 0
    activate(open.at((from + by) % open.length))
  }
  const keys: Record<string, () => void> = {
    ArrowDown: () => step(1),
    ArrowUp: () => step(-1),
    Enter: () => choose(active),
    ' ': () => choose(active),
    Escape: close,
    Tab: close,
  }

  const ignore = () => {}
  const handlers: { [T in keyof WindowEventMap]?: (event: WindowEventMap[T]) => void } = {
    keydown: event => keys[event.key]?.(),
    keyup: ignore,
    pointermove: event => {
      isPressed ||= Math.hypot(event.clientX - start.x, event.clientY - start.y) > 4
      activate(itemAt(event))
    },
    pointerdown: event => {
      isPressed = true
      if (menu.contains(placeAt(event))) return
      menu.hidden = true
      // Close now, so that the right click opens a menu for the element below.
      if (event.button === 2) close()
    },
    pointerup: event => {
      const item = itemAt(event)
      // Close after the click that follows, so that the page doesn't receive it.
      if (menu.hidden) setTimeout(close)
      else if (isPressed && item) setTimeout(choose, 0, item)
    },
    pointercancel: close,
    mousedown: ignore,
    mousemove: ignore,
    mouseup: ignore,
    click: ignore,
    auxclick: ignore,
    contextmenu: ignore,
    wheel: close,
  }
  for (const [type, handle] of Object.entries(handlers)) {
    const take = (event: Event) => {
      if (!host) return
      event.preventDefault()
      event.stopImmediatePropagation()
      ;(handle as (event: Event) => void)(event)
    }
    addEventListener(type, take, { capture: true, passive: false })
  }
  addEventListener('blur', close)
  addEventListener('resize', close)
  return open
}
