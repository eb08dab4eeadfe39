import type { ShellBridge } from '#client/bridge.ts'

/** Replaces the functions of the desktop shell in a plain browser. */
export const browserBridge: ShellBridge = {
  hideSplashScreen: async () => {},
  getStatus: async () => (await fetch('/statuses.json')).json(),
  async getTikTokEmbed() {
    throw new Error('Only the desktop application can embed this.')
  },
  refresh: async () => location.reload(),
}
