/** What the shell needs of the engine that draws its windows. Each engine is one folder here; nothing outside names one. */

export interface Bounds {
  x: number
  y: number
  width: number
  height: number
}

export interface WindowOptions {
  /** The address of what the window shows: a page of ours (see `PlatformOptions.pages`) or one from this machine. */
  url: string
  /** The size of the window with its frame, as in `ShellWindow.bounds`. */
  width: number
  height: number
  /** Left out, the platform places the window. */
  x?: number
  y?: number
  /** The least size of the page inside the window, without its frame. */
  minWidth?: number
  minHeight?: number
  /** A splash: no frame, transparent, above all others, and clicks pass through. */
  splash?: boolean
  /** Opened without being shown. */
  hidden?: boolean
  /** The requests that the window's page may make, as one frozen object under each name. */
  bridges?: Record<string, Record<string, (...args: unknown[]) => unknown>>
}

export interface WindowEvents {
  /** Moved, resized, maximised or restored, once it has come to rest. */
  bounds: []
  focus: []
  blur: []
  closed: []
  /** The page wanted a new window, or its own window elsewhere: neither happens. */
  link: [address: string]
}

export interface ShellWindow {
  readonly isVisible: boolean
  readonly isMaximized: boolean
  /** The bounds of the window while it is not maximised. */
  readonly bounds: Bounds
  /** The address that the window's page has now. */
  readonly address: string
  show(options: { focus: boolean }): Promise<void>
  maximize(): Promise<void>
  reload(): Promise<void>
  /** Asks the page, as before any leaving (`beforeunload`), whether nothing would be lost. */
  mayLeave(): Promise<boolean>
  /** Says something in passing, above the page. */
  tell(text: string): Promise<void>
  destroy(): Promise<void>
  on<E extends keyof WindowEvents>(event: E, listener: (...args: WindowEvents[E]) => void): void
}

/** Headers set on the traffic with some hosts, over https alone. */
export interface HeaderRules {
  hosts: string[]
  request: Record<string, string>
  response: Record<string, string>
}

export interface PlatformOptions {
  /**
   * Pages of our own origin come from the first folder that has the file; unknown paths get the entry document.
   * `policy` says what they may load and do, as the header `Content-Security-Policy`.
   */
  pages: { origin: string; folders: string[]; policy: string }
  /** The engine's program; left out, it is looked for. */
  program?: string
  /** Where the engine keeps the page's data. */
  profile: string
  icon: string
  /** Hosts on this machine that the page may reach, such as the local server's. */
  localHosts: string[]
}

export interface Platform {
  /** Resolves once the engine has ended, also by itself: a Mac's menu, for one, quits it and not us. */
  readonly ended: Promise<unknown>
  /** The areas of all displays that windows may cover, the primary one first. */
  workAreas(): Promise<Bounds[]>
  open(options: WindowOptions): Promise<ShellWindow>
  /** Another answer than before says that somebody has typed or clicked meanwhile. Not every system tells. */
  lastUse(): Promise<string | undefined>
  setHeaders(rules: HeaderRules): Promise<void>
  /** Opens an address in the system's browser; the caller has checked it. Fails where nothing opens it. */
  openOutside(address: string): Promise<void>
  /** Tells something in passing, at the side of the screen. */
  showNotice(title: string, text: string): Promise<void>
  /** Shows an error in a window of its own and returns when it is closed. */
  showError(title: string, text: string): Promise<void>
  /** Closes all windows and ends the engine. */
  quit(): Promise<void>
  /** The program was started again while it runs, or its icon was clicked: the shell brings its window forward. */
  onActivate(listener: () => void): void
}

/** No window can be shown here, as without a display or a browser; the message says why. */
export class NoWindows extends Error {}

/** Gives null when the program runs already: that one is told (`Platform.onActivate`). Throws `NoWindows`. */
export type OpenPlatform = (options: PlatformOptions) => Promise<Platform | null>
