import { setTimeout as pause } from 'node:timers/promises'
import x11 from 'x11'

type Answer<T> = (error: Error | null, answer: T) => void
const asked = <T>(ask: (answer: Answer<T>) => void) =>
  new Promise<T>((resolve, reject) => ask((error, answer) => (error ? reject(error) : resolve(answer))))

const numbers = (...values: number[]) => Buffer.from(Uint32Array.from(values).buffer)

// From the window managers' conventions (ICCCM and EWMH).
const UNMAP_NOTIFY = 18
const CLIENT_MESSAGE = 33
const POSITION_IS_WANTED = 1 | 4
const HAS_LEAST_SIZE = 16
const VIEWABLE = 2
const ANY_TYPE = 0
const NO_DECORATIONS = [2, 0, 0, 0, 0]

export type XServer = NonNullable<Awaited<ReturnType<typeof connectXServer>>>

/** What the browser can't be told about its windows goes to the X server. Answers nothing where there is none. */
export async function connectXServer() {
  if (!process.env.DISPLAY) return undefined
  const display = await asked(x11.createClient).catch(() => undefined)
  if (!display) return undefined
  const x = display.client
  const root = display.screen[0]!.root
  // A window may be gone by the time it is spoken of.
  x.on('error', () => {})

  const atom = (name: string) => asked<number>(answer => x.InternAtom(false, name, answer))
  const motifHints = await atom('_MOTIF_WM_HINTS')
  const state = await atom('_NET_WM_STATE')
  const above = await atom('_NET_WM_STATE_ABOVE')
  const skipTaskbar = await atom('_NET_WM_STATE_SKIP_TASKBAR')
  const processId = await atom('_NET_WM_PID')
  const frameExtents = await atom('_NET_FRAME_EXTENTS')
  const userTime = await atom('_NET_WM_USER_TIME')
  const userTimeWindow = await atom('_NET_WM_USER_TIME_WINDOW')
  const activeWindow = await atom('_NET_ACTIVE_WINDOW')
  const shape = await asked<any>(answer => x.require('shape', answer))

  const toManager = (event: Buffer) =>
    x.SendEvent(root, 0, x11.eventMask.SubstructureRedirect! | x11.eventMask.SubstructureNotify!, event)

  /** The numbers of a property; none where the window lacks it. */
  const read = async (window: number, property: number) => {
    const { data } = await asked<{ data: Buffer }>(answer => x.GetProperty(0, window, property, ANY_TYPE, 0, 4, answer))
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
    // Another event of the same window may have been faster.
    if (!opened || pid !== opened.pid) return
    opened.resolve(window)
    opened = undefined
  })

  return {
    /** The next window that this process opens, the moment it shows. */
    nextWindow: (pid: number) => new Promise<number>(resolve => (opened = { pid, resolve })),

    /** Withdrawn: not even in the task bar. */
    hide(window: number) {
      x.UnmapWindow(window)
      const event = Buffer.alloc(32)
      event[0] = UNMAP_NOTIFY
      numbers(root, window).copy(event, 4)
      toManager(event)
    },

    /** Returns once it is seen: before that, a window manager hears nothing else about it. */
    async show(window: number, focus: boolean) {
      // The time 0 says that nobody asked for this window, so it doesn't take the focus.
      if (!focus) x.ChangeProperty(0, window, userTime, x.atoms.CARDINAL!, 32, numbers(0))
      x.MapWindow(window)
      const read = () => asked<{ mapState: number }>(answer => x.GetWindowAttributes(window, answer))
      for (let tries = 0; tries < 100 && (await read()).mapState !== VIEWABLE; tries++) await pause(10)
    },

    /** The focus came to the window or left it. */
    hearFocus(window: number, listener: () => void) {
      focusListeners.set(window, listener)
      x.ChangeWindowAttributes(window, { eventMask: x11.eventMask.FocusChange! })
    },

    hasFocus: async (window: number) =>
      (await asked<{ focus: number }>(answer => x.GetInputFocus(answer))).focus === window,

    /** The window in use, and when somebody typed or clicked there last: some programs note it at another window. */
    async lastUse() {
      const [window = 0] = await read(root, activeWindow)
      const [noted = window] = await read(window, userTimeWindow).catch(() => [])
      return [window, ...(await read(noted, userTime).catch(() => []))].join()
    },

    /**
     * Where the frame's corner is, as the browser takes it when it opens a window, but doesn't always tell it, and what
     * the frame adds to the window's size. All in pixels.
     */
    async frame(window: number) {
      const { destX, destY } = await asked<{ destX: number; destY: number }>(answer =>
        x.TranslateCoordinates(window, root, 0, 0, answer),
      )
      const [left = 0, right = 0, top = 0, bottom = 0] = await read(window, frameExtents)
      return { x: destX - left, y: destY - top, width: left + right, height: top + bottom }
    },

    /** Without a wanted position, a window manager places the window anew each time it is shown. */
    async setLeastSize(window: number, width: number, height: number) {
      const hints = Buffer.alloc(72)
      numbers(POSITION_IS_WANTED | HAS_LEAST_SIZE).copy(hints)
      numbers(width, height).copy(hints, 20)
      x.ChangeProperty(0, window, x.atoms.WM_NORMAL_HINTS!, x.atoms.WM_SIZE_HINTS!, 32, hints)
      // The answer to this says that the server has done all before it: whatever the browser asks next comes after
      // that.
      await read(window, frameExtents)
    },

    /** No frame, above all other windows, and clicks pass through. */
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
