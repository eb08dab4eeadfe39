import type { Data, Mail } from '../data/data.ts'
import { escapeHtml, htmlPage } from './html.ts'

/** Returns the mails to an address, newest first. Without an address, returns all mails. */
export function mailsTo(data: Data, address?: string | null): Mail[] {
  const mails = [...data.mails.getRange({ reverse: true })].map(({ value }) => value)
  return address ? mails.filter(mail => mail.to.toLowerCase() === address.toLowerCase()) : mails
}

const article = ({ to, subject, text, link, sent }: Mail) => `
<article>
  <p class="meta"><span>To ${escapeHtml(to)}</span><time datetime="${new Date(sent).toISOString()}">${new Date(sent).toLocaleString('en', { dateStyle: 'medium', timeStyle: 'short' })}</time></p>
  <h2>${escapeHtml(subject)}</h2>
  <p>${escapeHtml(text)}</p>
  <a class="open" href="${escapeHtml(link)}">Open the link</a>
</article>`

/** Returns a page with the mails of all users. It reloads whenever it becomes visible again. */
export const mailPage = (data: Data) =>
  htmlPage(
    'Mail',
    'Emails from this local server, newest first. They are shown here instead of being sent.',
    `${mailsTo(data).map(article).join('') || '<article class="empty">No emails yet. When you sign up, your activation link appears here.</article>'}
<script>document.addEventListener('visibilitychange', () => document.hidden || location.reload())</script>`,
  )
