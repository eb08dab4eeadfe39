import { setTimeout as pause } from 'node:timers/promises'
import x11 from 'x11'

type Callback<T> = (error: Error | null, result: T) => void
const toPromise = <T>(request: (callback: Callback<T>) => void) =>
  new Promise<T>((resolve, reject) => request((error, result) => (error ? reject(error) : resolve(result))))

const numbers = (...values: number[]) => Buffer.from(Uint32Array.from(values).buffer)

// From the window managers' conventions (ICCCM and EWMH).
const UNMAP_NOTIFY = 18
const CLIENT_MESSAGE = 33
const POSITION_IS_WANTED = 1 | 4
const HAS_MIN_SIZE = 16
const VIEWABLE = 2
const ANY_TYPE = 0
const NO_DECORATIONS = [2, 0, 0, 0, 0]

export type XServer = NonNullable<Awaited<ReturnType<typeof connectXServer>>>

/**
 * Connects to the X server, to control what the browser can't control about its windows. Returns undefined without an X
 * server.
 */
export async function connectXServer() {
  if (!process.env.DISPLAY) return undefined
  const display = await toPromise(x11.createClient).catch(() => undefined)
  if (!display) return undefined
  const x = display.client
  const root = display.screen[0]!.root
  // Requests fail if their window has closed in the meantime.
  x.on('error', () => {})

  const atom = (name: string) => toPromise<number>(callback => x.InternAtom(false, name, callback))
  const motifHints = await atom('_MOTIF_WM_HINTS')
  const state = await atom('_NET_WM_STATE')
  const above = await atom('_NET_WM_STATE_ABOVE')
  const skipTaskbar = await atom('_NET_WM_STATE_SKIP_TASKBAR')
  const processId = await atom('_NET_WM_PID')
  const frameExtents = await atom('_NET_FRAME_EXTENTS')
  const userTime = await atom('_NET_WM_USER_TIME')
  const userTimeWindow = await atom('_NET_WM_USER_TIME_WINDOW')
  const activeWindow = await atom('_NET_ACTIVE_WINDOW')
  const shape = await toPromise<any>(callback => x.require('shape', callback))

  const toManager = (event: Buffer) =>
    x.SendEvent(root, 0, x11.eventMask.SubstructureRedirect! | x11.eventMask.SubstructureNotify!, event)

  /** Returns the numbers in a property, or none if the window doesn't have it. */
  const read = async (window: number, property: number) => {
    const { data } = await toPromise<{ data: Buffer }>(callback =>
      x.GetProperty(0, window, property, ANY_TYPE, 0, 4, callback),
    )
    return Array.from({ length: data.length / 4 }, (_, index) => data.readUInt32LE(4 * index))
  }

  let opened: { pid: number; resolve(window: number): void } | undefined
  x.ChangeWindowAttributes(root, { eventMask: x11.eventMask.SubstructureNotify! })
  const focusListeners = new Map<number, () => void>()
  x.on('event', async event => {
    if (event.name === 'FocusIn' || event.name === 'FocusOut') focusListeners.get(event.wid)?.()
    if (!opened || (event.name !== 'ReparentNotify' && event.name !== 'MapNotify')) return
    const window = event.wid1 ?? event.wid
    const [pid] = await read(window, processId).catch(() => [])
    // Another event of the same window may have been handled first.
    if (!opened || pid !== opened.pid) return
    opened.resolve(window)
    opened = undefined
  })

  return {
    /** Resolves to the next window that this process opens, as soon as it is shown. */
    nextWindow: (pid: number) => new Promise<number>(resolve => (opened = { pid, resolve })),

    /** Hides the window, also from the taskbar. */
    hide(window: number) {
      x.UnmapWindow(window)
      const event = Buffer.alloc(32)
      event[0] = UNMAP_NOTIFY
      numbers(root, window).copy(event, 4)
      toManager(event)
    },

    /** Shows the window and waits until it is visible: before that, window managers ignore other requests for it. */
    async show(window: number, focus: boolean) {
      // The time 0 means that no user action opened this window, so it doesn't get the focus.
      if (!focus) x.ChangeProperty(0, window, userTime, x.atoms.CARDINAL!, 32, numbers(0))
      x.MapWindow(window)
      const read = () => toPromise<{ mapState: number }>(callback => x.GetWindowAttributes(window, callback))
      for (let tries = 0; tries < 100 && (await read()).mapState !== VIEWABLE; tries++) await pause(10)
    },

    /** Calls the listener whenever the window gets or loses the focus. */
    onFocusChange(window: number, listener: () => void) {
      focusListeners.set(window, listener)
      x.ChangeWindowAttributes(window, { eventMask: x11.eventMask.FocusChange! })
    },

    hasFocus: async (window: number) =>
      (await toPromise<{ focus: number }>(callback => x.GetInputFocus(callback))).focus === window,

    /**
     * Returns the active window of other programs and the time of the last user input in it. Some programs store that
     * time in another window.
     */
    async lastUserInput() {
      const [active = 0] = await read(root, activeWindow)
      // Without other windows, some window managers activate ours, but don't give it the focus.
      const window = focusListeners.has(active) ? 0 : active
      const [noted = window] = await read(window, userTimeWindow).catch(() => [])
      return [window, ...(await read(noted, userTime).catch(() => []))].join()
    },

    /**
     * Returns the position of the frame and how much it adds to the window's size, in device pixels. The browser
     * expects this position when it opens a window, but doesn't always report it.
     */
    async frame(window: number) {
      const { destX, destY } = await toPromise<{ destX: number; destY: number }>(callback =>
        x.TranslateCoordinates(window, root, 0, 0, callback),
      )
      const [left = 0, right = 0, top = 0, bottom = 0] = await read(window, frameExtents)
      return { x: destX - left, y: destY - top, width: left + right, height: top + bottom }
    },

    /**
     * Sets the minimum size. Also requests the current position: otherwise, window managers place the window again each
     * time it is shown.
     */
    async setMinSize(window: number, width: number, height: number) {
      const hints = Buffer.alloc(72)
      numbers(POSITION_IS_WANTED | HAS_MIN_SIZE).copy(hints)
      numbers(width, height).copy(hints, 20)
      x.ChangeProperty(0, window, x.atoms.WM_NORMAL_HINTS!, x.atoms.WM_SIZE_HINTS!, 32, hints)
      // Wait for a response, which means that the server has processed these requests before any that the browser sends
      // next.
      await read(window, frameExtents)
    },

    /** Removes the window's frame, keeps it above all other windows and lets clicks pass through. */
    makeSplash(window: number) {
      x.ChangeProperty(0, window, motifHints, motifHints, 32, numbers(...NO_DECORATIONS))
      const event = Buffer.alloc(32)
      event[0] = CLIENT_MESSAGE
      event[1] = 32
      numbers(window, state, 1, above, skipTaskbar, 1).copy(event, 4)
      toManager(event)
      shape.Rectangles(shape.Op.Set, shape.Kind.Input, window, 0, 0, [])
    },

    close: () => x.terminate(),
  }
}
