/** Functions that the desktop shell provides to the page. Missing in a plain browser. */
export interface ShellBridge {
  hideSplashScreen(): Promise<void>
  /** Reads the status file, which has an entry for each web host. */
  getStatus(): Promise<unknown>
  getTikTokEmbed(address: string): Promise<string>
  refresh(): Promise<void>
}

export const shellBridge = () => (globalThis as { shellBridge?: ShellBridge }).shellBridge
