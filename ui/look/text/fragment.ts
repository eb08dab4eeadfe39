/** Of no window: pictures in it load nothing, and nothing in it runs. One for all texts, since making one takes time. */
const { body } = new DOMParser().parseFromString('', 'text/html')

/** Parts a text into what is shown, which stays out of the page's document, and its style sheets. */
export function parseHTMLFragment(html: string): { fragment: DocumentFragment; css: string } {
  body.innerHTML = html
  let css = ''
  for (const style of body.querySelectorAll('style')) {
    css += `${style.textContent}\n`
    style.remove()
  }
  const first = body.firstChild
  // As in a whole page, blanks before the content are no part of it.
  if (first?.nodeType === Node.TEXT_NODE) first.nodeValue = first.nodeValue!.replace(/^[ \t\n\f\r]+/, '')
  const fragment = body.ownerDocument.createDocumentFragment()
  fragment.append(...body.childNodes)
  return { fragment, css }
}
