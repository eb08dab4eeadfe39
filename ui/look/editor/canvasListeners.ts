import { onBeforeUnmount, onMounted } from 'vue'

const CANVAS_EVENTS = ['Click', 'ContextMenu', 'PointerDown', 'PointerMove', 'PointerOut', 'PointerUp'] as const
type EventName = (typeof CANVAS_EVENTS)[number]

/** True keeps the event from those after it. */
type CanvasListener = (event: PointerEvent) => boolean
export type CanvasListeners = {
  [Name in EventName as `addCanvas${Name}EventListener`]: (listener: CanvasListener, priority?: number) => void
} & { [Name in EventName as `removeCanvas${Name}EventListener`]: (listener: CanvasListener) => void } & {
  [Name in EventName as `onCanvas${Name}`]: (event: PointerEvent) => void
}

/** Listens as long as the component is mounted. */
export function useCanvasListeners(
  rendering: CanvasListeners,
  priority: number,
  listeners: Partial<Record<EventName, CanvasListener>>,
) {
  const entries = Object.entries(listeners) as [EventName, CanvasListener][]
  onMounted(() => {
    for (const [name, listener] of entries) rendering[`addCanvas${name}EventListener`](listener, priority)
  })
  onBeforeUnmount(() => {
    for (const [name, listener] of entries) rendering[`removeCanvas${name}EventListener`](listener)
  })
}

/** The canvases lie over each other: each event goes from one to the next by priority, until one takes it. */
export function useCanvasEventListeners() {
  return Object.assign({}, ...CANVAS_EVENTS.map(listenersOf)) as CanvasListeners
}

function listenersOf(name: EventName) {
  const entries: { listener: CanvasListener; priority: number }[] = []
  return {
    [`addCanvas${name}EventListener`](listener: CanvasListener, priority = 0) {
      entries.push({ listener, priority })
      entries.sort((a, b) => b.priority - a.priority)
    },
    [`removeCanvas${name}EventListener`](listener: CanvasListener) {
      const index = entries.findIndex(entry => entry.listener === listener)
      if (index < 0) console.warn('Canvas event listener not found.')
      else entries.splice(index, 1)
    },
    [`onCanvas${name}`](event: PointerEvent) {
      if (name === 'PointerDown' && event.button !== 0) return
      // A listener may take itself away while it answers.
      for (const { listener } of [...entries]) if (listener(event)) return
    },
  }
}
