const ESCAPES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }
/** Escapes a text for HTML, also within attributes. */
export const escapeHtml = (text: string) => text.replace(/[&<>"']/g, letter => ESCAPES[letter]!)

const STYLE = `
:root { color-scheme: light dark; --text: #242424; --muted: #6b6b6b; --page: #f5f5f5; --sheet: #fff; --line: #e4e4e4; --action: #0e77c6 }
@media (prefers-color-scheme: dark) { :root { --text: #fff; --muted: #a6a6a6; --page: #181818; --sheet: #242424; --line: #3a3a3a; --action: #1893ef } }
* { box-sizing: border-box }
body { margin: 0; padding: 3rem 1rem; background: var(--page); color: var(--text); font: .9375rem/1.5 "Inter Variable", Inter, system-ui, sans-serif }
a { color: var(--action) }
main { max-width: 40rem; margin: auto }
header { display: flex; align-items: center; gap: .75rem; margin: 0 .25rem 1.5rem }
h1 { margin: 0; font-size: 1.25rem; line-height: 1.25 }
header p, .meta { margin: 0; color: var(--muted); font-size: .8rem }
article { margin-bottom: .75rem; padding: 1.25rem 1.5rem; background: var(--sheet); border: 1px solid var(--line); border-radius: .75rem; overflow-wrap: anywhere }
h2 { margin: .375rem 0 .5rem; font-size: 1rem; line-height: 1.25 }
article p { white-space: pre-line }
article > p:not(.meta) { margin: 0 0 1rem }
.open { display: inline-block; padding: .5rem 1rem; border-radius: .5rem; background: #0e77c6; color: #fff; font-weight: 600; font-size: .875rem; text-decoration: none }
.open:hover { filter: brightness(1.08) }
.open:focus-visible { outline: 2px solid var(--action); outline-offset: 2px }
.meta { display: flex; justify-content: space-between; gap: 1rem }
.empty { padding: 3.5rem 1.5rem; text-align: center; color: var(--muted) }
`

/** Returns one of the server's own HTML pages, such as the mailbox. */
export const htmlPage = (title: string, about: string, content = '') => `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${title} – Mirevo</title>
<link rel="icon" href="/icon.svg">
<style>${STYLE}</style>
<main>
<header><img src="/icon.svg" alt="" width="40" height="40"><div><h1>${title}</h1><p>${about}</p></div></header>
${content}
</main>
</html>`
