/**
 * What the shell requires of the engine that shows its windows. Each engine is a folder here, and no other code refers
 * to a particular engine.
 */

export interface Bounds {
  x: number
  y: number
  width: number
  height: number
}

export interface WindowOptions {
  /**
   * Address of the window's page: on the shell's own origin (see `PlatformOptions.pages`) or served by this machine.
   */
  url: string
  /** The size of the window with its frame, as in `ShellWindow.bounds`. */
  width: number
  height: number
  /** If omitted, the platform chooses the position. */
  x?: number
  y?: number
  /** Minimum size of the page inside the window, without the frame. */
  minWidth?: number
  minHeight?: number
  /** Whether this is a splash screen: without a frame, above all other windows, and clicks pass through. */
  splash?: boolean
  /** Whether the window opens hidden. */
  hidden?: boolean
  /** Functions that the window's page may call, as one frozen global object per name. */
  bridges?: Record<string, Record<string, (...args: unknown[]) => unknown>>
}

export interface WindowEvents {
  /** Emitted after the window was moved, resized, maximized or restored. */
  bounds: []
  focus: []
  blur: []
  closed: []
  /** Emitted when the page tries to open a new window or to leave its origin. The platform prevents both. */
  link: [address: string]
}

export interface ShellWindow {
  readonly isVisible: boolean
  readonly isMaximized: boolean
  /** Bounds of the window when it isn't maximized. */
  readonly bounds: Bounds
  /** Current address of the window's page. */
  readonly address: string
  show(options: { focus: boolean }): Promise<void>
  maximize(): Promise<void>
  reload(): Promise<void>
  /** Asks the page with a `beforeunload` event whether it can close without losing data. */
  canClose(): Promise<boolean>
  /** Shows a temporary notice above the page. */
  showNotice(text: string): Promise<void>
  destroy(): Promise<void>
  on<E extends keyof WindowEvents>(event: E, listener: (...args: WindowEvents[E]) => void): void
}

/** Headers to set on https requests to some hosts, and on their responses. */
export interface HeaderRules {
  hosts: string[]
  request: Record<string, string>
  response: Record<string, string>
}

export interface PlatformOptions {
  /**
   * The shell's own origin. Each file is served from the first folder that has it; unknown paths get the entry
   * document. `policy` is sent as the header `Content-Security-Policy`.
   */
  pages: { origin: string; folders: string[]; policy: string }
  /** Path of the engine's program. If omitted, the platform searches for one. */
  program?: string
  /** Folder in which the engine stores the page's data. */
  profile: string
  icon: string
  /** Hosts on this machine that the page may reach, such as the local server's. */
  localHosts: string[]
}

export interface Platform {
  /**
   * Resolves once the engine has ended, even if the shell didn't end it: on a Mac, for example, the menu quits only the
   * engine.
   */
  readonly ended: Promise<unknown>
  /** Returns the areas of all displays that windows may cover, the primary one first. */
  workAreas(): Promise<Bounds[]>
  open(options: WindowOptions): Promise<ShellWindow>
  /**
   * Returns a value that changes when the user types or clicks in another program. Undefined on systems that don't
   * report this.
   */
  lastUserInput(): Promise<string | undefined>
  setHeaders(rules: HeaderRules): Promise<void>
  /**
   * Opens an address in the system's browser. The caller has to check the address first. Rejects if no program opens
   * it.
   */
  openOutside(address: string): Promise<void>
  /** Shows a system notification. */
  showNotification(title: string, text: string): Promise<void>
  /** Shows an error in a window of its own and returns when it is closed. */
  showError(title: string, text: string): Promise<void>
  /** Closes all windows and ends the engine. */
  quit(): Promise<void>
  /** Adds a listener for when the running program is started again or its icon is clicked. */
  onActivate(listener: () => void): void
}

/** Thrown if no window can be shown, for example without a display or a browser. The message gives the reason. */
export class NoWindows extends Error {}

/**
 * Starts the engine. Resolves to null if the program is already running, which is then notified
 * (`Platform.onActivate`). Throws `NoWindows`.
 */
export type OpenPlatform = (options: PlatformOptions) => Promise<Platform | null>
