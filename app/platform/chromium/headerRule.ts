import type { HeaderRules } from '../platform.ts'

const literally = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')
const setAll = (headers: Record<string, string>) =>
  Object.entries(headers).map(([header, value]) => ({ header, operation: 'set', value }))

/** The browser applies it before it checks whether the page may read the answer. */
export const headerRule = (id: number, { hosts, request, response }: HeaderRules) => ({
  id,
  condition: {
    regexFilter: `^https://(${hosts.map(literally).join('|')})/`,
    // Without a list, the documents of windows would be left out.
    resourceTypes: [
      ...['main_frame', 'sub_frame', 'stylesheet', 'script', 'image', 'font'],
      ...['object', 'xmlhttprequest', 'ping', 'media', 'other'],
    ],
  },
  action: { type: 'modifyHeaders', requestHeaders: setAll(request), responseHeaders: setAll(response) },
})
