import type { Result } from 'axe-core'

/** For tests: what an accessibility check found, as rules with the elements that break them. */
export const barriersIn = (violations: Result[]) =>
  violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => [id, ...nodes.map(({ html }) => html).filter(html => !isOutOfReach(id, html))])
    .filter(([, ...elements]) => elements.length)

/**
 * What an open menu or select hides can't be reached by the keyboard either, because the menu keeps the focus. Of
 * dialogs, the check knows that by itself.
 */
const isOutOfReach = (rule: string, html: string) =>
  rule === 'aria-hidden-focus' && /^<[^>]* data-aria-hidden="true"/.test(html)
