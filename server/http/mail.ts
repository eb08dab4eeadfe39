import type { Data, Mail } from '../data/data.ts'

/** The newest first; all of them without an address. */
export function mailsTo(data: Data, address?: string | null): Mail[] {
  const mails = [...data.mails.getRange({ reverse: true })].map(({ value }) => value)
  return address ? mails.filter(mail => mail.to.toLowerCase() === address.toLowerCase()) : mails
}

const ESCAPES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }
const asText = (text: string) => text.replace(/[&<>"']/g, letter => ESCAPES[letter]!)

const STYLE = `
:root { color-scheme: light dark; --text: #242424; --muted: #6b6b6b; --page: #f5f5f5; --sheet: #fff; --line: #e4e4e4; --action: #0e77c6 }
@media (prefers-color-scheme: dark) { :root { --text: #fff; --muted: #a6a6a6; --page: #181818; --sheet: #242424; --line: #3a3a3a; --action: #1893ef } }
* { box-sizing: border-box }
body { margin: 0; padding: 3rem 1rem; background: var(--page); color: var(--text); font: .9375rem/1.5 "Inter Variable", Inter, system-ui, sans-serif }
main { max-width: 40rem; margin: auto }
header { display: flex; align-items: center; gap: .75rem; margin: 0 .25rem 1.5rem }
h1 { margin: 0; font-size: 1.25rem; line-height: 1.25 }
header p, .meta { margin: 0; color: var(--muted); font-size: .8rem }
article { margin-bottom: .75rem; padding: 1.25rem 1.5rem; background: var(--sheet); border: 1px solid var(--line); border-radius: .75rem; overflow-wrap: anywhere }
h2 { margin: .125rem 0 .5rem; font-size: 1rem; line-height: 1.25 }
article p { white-space: pre-line }
article > p:not(.meta) { margin: 0 0 1rem }
.open { display: inline-block; padding: .5rem 1rem; border-radius: .5rem; background: #0e77c6; color: #fff; font-weight: 600; font-size: .875rem; text-decoration: none }
.open:hover { filter: brightness(1.08) }
.open:focus-visible { outline: 2px solid var(--action); outline-offset: 2px }
.meta { display: flex; justify-content: space-between; gap: 1rem }
.empty { padding: 3.5rem 1.5rem; text-align: center; color: var(--muted) }
`

const article = ({ to, subject, text, link, sent }: Mail) => `
<article>
  <p class="meta"><span>To ${asText(to)}</span><time datetime="${new Date(sent).toISOString()}">${new Date(sent).toLocaleString('en', { dateStyle: 'medium', timeStyle: 'short' })}</time></p>
  <h2>${asText(subject)}</h2>
  <p>${asText(text)}</p>
  <a class="open" href="${asText(link)}">Open the link</a>
</article>`

/** The mailbox of everybody who uses this server. It reads itself again whenever one comes back to it. */
export function mailPage(data: Data) {
  const mails = mailsTo(data)
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Mail – Mirevo</title>
<link rel="icon" href="/icon.svg">
<style>${STYLE}</style>
<script>document.addEventListener('visibilitychange', () => document.hidden || location.reload())</script>
<main>
<header><img src="/icon.svg" alt="" width="40" height="40"><div><h1>Mail</h1><p>Everything that this local server would have sent, newest first.</p></div></header>
${mails.map(article).join('') || '<article class="empty">Nothing yet. Sign up, and your activation link arrives here.</article>'}
</main>
</html>`
}
