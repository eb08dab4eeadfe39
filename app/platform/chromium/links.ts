import type { PageScript } from './pageScript.ts'

/** Keeps the page from opening other windows, and reports the addresses instead. */
export const links = (report: (address: string) => void): PageScript => ({
  shared: true,
  requests: { report: address => report(String(address)) },
  run(ask) {
    window.open = address => {
      if (address) void ask('report', new URL(address, document.baseURI).href)
      return null
    }
    const onClick = (event: MouseEvent) => {
      const link = event.composedPath().find(node => node instanceof HTMLAnchorElement && node.href)
      if (event.defaultPrevented || !(link instanceof HTMLAnchorElement) || event.button > 1) return
      const isElsewhere = link.target !== '' && link.target !== '_self'
      const isSpecial = event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey
      if (!isElsewhere && !isSpecial) return
      event.preventDefault()
      // Links within the page open in this window.
      if (link.origin !== location.origin) void ask('report', link.href)
      else if (isElsewhere) location.assign(link.href)
      else link.click()
    }
    addEventListener('click', onClick)
    addEventListener('auxclick', onClick)
  },
})
