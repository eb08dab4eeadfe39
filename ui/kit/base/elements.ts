/** Selector of focusable elements: fields, buttons, links and options. */
export const CONTROLS = 'a[href], button, input, select, textarea, [contenteditable=true], [tabindex]'

/** Selector of elements that open above the page: dialogs, menus and list boxes. */
export const SURFACES = ':is([role=dialog], [role=alertdialog], [role=menu], [role=listbox])'

/** Whether an element is closing and only visible until its transition ends. */
export const isLeaving = (element: Element) =>
  element.closest(`[class*=-leave-active], ${SURFACES}[data-state=closed]`) !== null
