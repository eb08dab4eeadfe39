import type { HeaderRules } from '../platform.ts'

const literally = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')
const setAll = (headers: Record<string, string>) =>
  Object.entries(headers).map(([header, value]) => ({ header, operation: 'set', value }))

/**
 * Returns an extension rule that sets the headers. The browser applies it before it checks whether the page may read
 * the response.
 */
export const headerRule = (id: number, { hosts, request, response }: HeaderRules) => ({
  id,
  condition: {
    regexFilter: `^https://(${hosts.map(literally).join('|')})/`,
    // Without this list, the rule wouldn't apply to the main documents of windows.
    resourceTypes: [
      ...['main_frame', 'sub_frame', 'stylesheet', 'script', 'image', 'font'],
      ...['object', 'xmlhttprequest', 'ping', 'media', 'other'],
    ],
  },
  action: { type: 'modifyHeaders', requestHeaders: setAll(request), responseHeaders: setAll(response) },
})
