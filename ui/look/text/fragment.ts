/** Parts a text into what is shown and its style sheets. The fragment stays in a document of its own, which loads nothing. */
export function parseHTMLFragment(html: string): { fragment: DocumentFragment; css: string } {
  const parsed = new DOMParser().parseFromString(html, 'text/html')
  let css = ''
  for (const style of parsed.querySelectorAll('style')) {
    css += `${style.textContent}\n`
    style.remove()
  }
  const fragment = parsed.createDocumentFragment()
  fragment.append(...parsed.body.childNodes)
  return { fragment, css }
}
