const STEPS: Record<string, [x: number, y: number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}

/**
 * Moves the focus with the arrow keys among buttons in rows, also across groups of them. In a search field above the
 * buttons, ArrowDown moves it to the first one. Returns whether the key was handled.
 */
export function moveInGrid({ key, currentTarget, target }: KeyboardEvent, selector: string) {
  const [x, y] = STEPS[key] ?? [0, 0]
  const buttons = [...(currentTarget as HTMLElement).querySelectorAll<HTMLElement>(selector)]
  const at = buttons.indexOf(target as HTMLElement)
  if ((!x && !y) || (at < 0 && key !== 'ArrowDown')) return false
  const next = at < 0 ? buttons[0] : x ? buttons[at + x] : inNextRow(buttons, at, y)
  next?.focus()
  return Boolean(next) || at >= 0
}

/** Returns the closest button in the row above or below. */
function inNextRow(buttons: HTMLElement[], at: number, step: number) {
  const [left, top] = [buttons[at]!.getBoundingClientRect().left, buttons[at]!.getBoundingClientRect().top]
  let found: HTMLElement | undefined
  let row: number | undefined
  for (let next = at + step; buttons[next]; next += step) {
    const box = buttons[next]!.getBoundingClientRect()
    if (box.top === top) continue
    row ??= box.top
    if (box.top !== row) break
    if (!found || Math.abs(box.left - left) < Math.abs(found.getBoundingClientRect().left - left)) found = buttons[next]
  }
  return found
}
