/** Selector for the elements in which messages are written. */
export const COMPOSER_SELECTOR = '.message-composer, .message--editing, .mobile-message-field'

/** Whether the focus is in a field or a dialog, and should stay there. */
export const isFocusInUse = () =>
  Boolean(document.activeElement?.closest('input, textarea, select, [contenteditable], [role=dialog]'))

/**
 * Focuses a message, so that screen readers read it. Tab then moves to its buttons, and typing starts a new message.
 */
export function focusMessage(message: HTMLElement) {
  message.tabIndex = -1
  message.focus({ preventScroll: true })
  message.addEventListener('blur', () => message.removeAttribute('tabindex'), { once: true })
}
