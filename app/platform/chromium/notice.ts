import type { Session } from './devtools.ts'

/** Time for which a notice is visible, in milliseconds: long enough to read a path and copy it. */
const NOTICE_DURATION = 12_000

/** Shows a notice at the top of the window's page, above all its content. */
export async function showNotice(page: Session, frameId: string, text: string) {
  const { executionContextId } = await page.send('Page.createIsolatedWorld', { frameId, worldName: 'shell' })
  await page.send('Runtime.callFunctionOn', {
    executionContextId,
    functionDeclaration: `${show}`,
    arguments: [{ value: text }, { value: style }, { value: NOTICE_DURATION }],
  })
}

/** Runs in the page. */
function show(text: string, style: string, time: number) {
  document.querySelector('[data-shell-notice]')?.remove()
  const host = document.createElement('div')
  host.dataset.shellNotice = ''
  host.popover = 'manual'
  const root = host.attachShadow({ mode: 'open' })
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(style)
  root.adoptedStyleSheets = [sheet]
  const notice = document.createElement('p')
  notice.role = 'status'
  const close = document.createElement('button')
  close.ariaLabel = 'Close'
  close.textContent = '✕'
  close.onclick = () => host.remove()
  root.append(notice, close)
  document.body.append(host)
  host.showPopover()
  // Screen readers announce changes of a status, not its initial text.
  notice.textContent = text
  setTimeout(() => host.remove(), time)
}

/** Uses the page's colors. */
const style = `
  :host {
    all: initial;
    position: fixed;
    inset: 4.5rem 0 auto;
    display: flex;
    align-items: start;
    gap: 0.75rem;
    box-sizing: border-box;
    width: fit-content;
    max-width: min(40rem, 100vw - 2rem);
    margin: 0 auto;
    padding: 0.75rem 0.75rem 0.75rem 1rem;
    color: var(--text);
    background: var(--background-color, light-dark(#fff, #242424));
    border: 1px solid color-mix(in srgb, var(--text) 14%, transparent);
    border-radius: 0.5rem;
    box-shadow: 0 0.5rem 1.5rem #00000030;
    font: 0.875rem/1.4 var(--ui-font, system-ui), system-ui, sans-serif;
    color-scheme: light dark;
    --text: var(--font-color, light-dark(#242424, #fff));
  }
  p { margin: 0; overflow-wrap: anywhere; user-select: text }
  button { flex: none; padding: 0 0.375rem; color: inherit; background: none; border: 0; border-radius: 0.25rem; font: inherit; cursor: pointer }
  button:hover { background: color-mix(in srgb, var(--text) 10%, transparent) }
  button:focus-visible { outline: 2px solid currentColor }
`
