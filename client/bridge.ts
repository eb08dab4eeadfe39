/** What the desktop shell does for the page; a page in a plain browser has none. */
export interface ShellBridge {
  hideSplashScreen(): Promise<void>
  /** Reads the status file, which has an entry for each web host. */
  getStatus(): Promise<unknown>
  getTikTokEmbed(address: string): Promise<string>
  refresh(): Promise<void>
}

export const shellBridge = () => (globalThis as { shellBridge?: ShellBridge }).shellBridge
