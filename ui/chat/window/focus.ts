/** Where messages are written. */
export const COMPOSERS = '.message-composer, .message--editing, .mobile-message-field'

/** Whoever writes somewhere, or has opened a dialog, keeps the focus there. */
export const isOccupied = () =>
  Boolean(document.activeElement?.closest('input, textarea, select, [contenteditable], [role=dialog]'))

/**
 * Gives a message the focus, which has it read aloud. With Tab one goes on to its buttons; what is typed begins a new
 * message.
 */
export function focusMessage(message: HTMLElement) {
  message.tabIndex = -1
  message.focus({ preventScroll: true })
  message.addEventListener('blur', () => message.removeAttribute('tabindex'), { once: true })
}
