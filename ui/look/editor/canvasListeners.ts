import { onBeforeUnmount, onMounted } from 'vue'

const CANVAS_EVENTS = ['Click', 'ContextMenu', 'PointerDown', 'PointerMove', 'PointerOut', 'PointerUp'] as const
type EventName = (typeof CANVAS_EVENTS)[number]

/** Returns true to keep the event from the listeners after it. */
type CanvasListener = (event: PointerEvent) => boolean
export type CanvasListeners = {
  [Name in EventName as `addCanvas${Name}EventListener`]: (listener: CanvasListener, priority?: number) => void
} & { [Name in EventName as `removeCanvas${Name}EventListener`]: (listener: CanvasListener) => void } & {
  [Name in EventName as `onCanvas${Name}`]: (event: PointerEvent) => void
}

/** Adds event listeners while the component is mounted. */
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

/**
 * Creates the event handling of the stacked canvases. Listeners are called by descending priority, until one returns
 * true.
 */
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
      // Iterate over a copy, since a listener may remove itself.
      for (const { listener } of [...entries]) if (listener(event)) return
    },
  }
}
