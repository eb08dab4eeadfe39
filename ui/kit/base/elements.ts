/** What takes the focus: fields, buttons, links and options. */
export const CONTROLS = 'a[href], button, input, select, textarea, [contenteditable=true], [tabindex]'

/** What opens above the page: dialogs, menus and lists. */
export const SURFACES = ':is([role=dialog], [role=alertdialog], [role=menu], [role=listbox])'

/** What still fades away counts as gone. */
export const isLeaving = (element: Element) =>
  element.closest(`[class*=-leave-active], ${SURFACES}[data-state=closed]`) !== null
