/**
 * Body of a document without a window, in which images don't load and scripts don't run. It is shared by all texts,
 * since creating a document is slow.
 */
const { body } = new DOMParser().parseFromString('', 'text/html')

/** Splits HTML into its content, which stays outside of the page's document, and the CSS of its `style` elements. */
export function parseHTMLFragment(html: string): { fragment: DocumentFragment; css: string } {
  body.innerHTML = html
  let css = ''
  for (const style of body.querySelectorAll('style')) {
    css += `${style.textContent}\n`
    style.remove()
  }
  const first = body.firstChild
  // Leading whitespace isn't part of the content, as in a whole page.
  if (first?.nodeType === Node.TEXT_NODE) first.nodeValue = first.nodeValue!.replace(/^[ \t\n\f\r]+/, '')
  const fragment = body.ownerDocument.createDocumentFragment()
  fragment.append(...body.childNodes)
  return { fragment, css }
}
