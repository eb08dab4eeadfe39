import type { Result } from 'axe-core'

/** Returns the serious violations of an accessibility check, as rule IDs with the elements that break the rule. */
export const seriousViolations = (violations: Result[]) =>
  violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => [id, ...nodes.map(({ html }) => html).filter(html => !isUnreachable(id, html))])
    .filter(([, ...elements]) => elements.length)

/**
 * Whether an element is hidden by an open menu or select. The keyboard can't reach it, since the menu keeps the focus.
 * The check ignores elements below dialogs by itself.
 */
const isUnreachable = (rule: string, html: string) =>
  rule === 'aria-hidden-focus' && /^<[^>]* data-aria-hidden="true"/.test(html)
