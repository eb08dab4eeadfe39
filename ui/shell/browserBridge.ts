import type { ShellBridge } from '#client/bridge.ts'

/** What a page in a plain browser has in place of the desktop shell. */
export const browserBridge: ShellBridge = {
  hideSplashScreen: async () => {},
  getStatus: async () => (await fetch('/statuses.json')).json(),
  async getTikTokEmbed() {
    throw new Error('Only the desktop application can embed this.')
  },
  refresh: async () => location.reload(),
}
