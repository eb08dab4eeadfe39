import { clamp } from '@vueuse/core'
import { defineStore } from 'pinia'
import { type Component, computed, markRaw, ref, shallowRef } from 'vue'
import { DESKTOP_BREAKPOINT } from '#client/util/media.ts'
import { LocalSettings } from './localSettings.ts'
import { useMediaQuery } from './useMediaQuery.ts'

type Props = Record<string, unknown>
export interface OverlayEntry {
  component: Component
  props: Props
  identifier?: unknown
  /** Unique for each opened dialog. */
  key: number
}
const NO_CARD = { component: null, xPos: null, yPos: null, margin: null, props: null }
const NO_MENU = { component: null, xPos: null, yPos: null, props: null }
interface ContextMenuState {
  component: Component | null
  xPos: number | null
  yPos: number | null
  props: Props | null
}
interface FloatingCardState extends ContextMenuState {
  margin: number | null
}

function measureScrollbar() {
  const box = document.createElement('div')
  box.style.cssText =
    'position:absolute;top:-9999px;left:-9999px;width:100px;height:100px;overflow-y:scroll;scrollbar-gutter:stable;scrollbar-width:thin'
  document.body.append(box)
  const size = box.offsetWidth - box.clientWidth
  box.remove()
  return size
}

/** Layout state of the whole page, with the dialogs, the floating card and the context menu above it. */
export const useAppLayoutStore = defineStore('appLayout', () => {
  const composingMessage = ref(false)
  const drawerOpen = ref(false)
  const showQuickActionMenu = ref(true)
  const navigationSize = ref(0)
  const { matches: isMobile } = useMediaQuery(`(min-width: ${DESKTOP_BREAKPOINT}px)`, true)
  const { matches: isHoverable } = useMediaQuery('(hover: hover) and (pointer: fine)')
  const { matches: prefersReducedMotion } = useMediaQuery('(prefers-reduced-motion: reduce)')
  const scrollToBehavior = computed<ScrollBehavior>(() => (prefersReducedMotion.value ? 'instant' : 'smooth'))
  const scrollbarSize = measureScrollbar()

  function setNavigationSize(size: number) {
    navigationSize.value = LocalSettings.NavigationSize = Math.max(size, 0)
  }
  function initialize() {
    const known = LocalSettings.NavigationSize
    if (known === null) setNavigationSize(clamp(window.innerWidth / 4, 300, 550))
    else navigationSize.value = known
  }

  const overlays = shallowRef<OverlayEntry[]>([])
  let lastOverlayKey = 0
  function setOverlay(component: Component, props: Props = {}, identifier?: unknown) {
    if (identifier !== undefined && overlays.value.some(entry => entry.identifier === identifier)) return
    overlays.value = [...overlays.value, { component: markRaw(component), props, identifier, key: ++lastOverlayKey }]
  }
  const removeEntry = (found?: OverlayEntry) => {
    overlays.value = overlays.value.filter(entry => entry !== found)
  }
  /** Closes the dialog with this identifier, by default the topmost one. */
  const clearOverlay = (identifier?: unknown) =>
    removeEntry(
      identifier === undefined ? overlays.value.at(-1) : overlays.value.find(entry => entry.identifier === identifier),
    )
  /** Closes the dialog with this key, even if it isn't the topmost one. */
  const closeOverlay = (key: number) => removeEntry(overlays.value.find(entry => entry.key === key))
  const getOverlays = computed(() => () => overlays.value)

  const floatingCard = shallowRef<FloatingCardState>(NO_CARD)
  const lockFloatingCard = ref(false)
  function setFloatingCard(
    component: Component,
    xPos: number,
    yPos: number,
    { lock = false, margin = 0, props = null as Props | null } = {},
  ) {
    lockFloatingCard.value = lock
    floatingCard.value = { component: markRaw(component), xPos, yPos, margin, props }
  }
  function clearFloatingCard() {
    floatingCard.value = NO_CARD
  }
  const contextMenu = shallowRef<ContextMenuState>(NO_MENU)
  function setContextMenu(component: Component, xPos: number, yPos: number, props: Props | null = null) {
    contextMenu.value = { component: markRaw(component), xPos, yPos, props }
  }
  function clearContextMenu() {
    contextMenu.value = NO_MENU
  }

  function $reset() {
    drawerOpen.value = false
    showQuickActionMenu.value = true
    lockFloatingCard.value = false
    overlays.value = []
    clearContextMenu()
    clearFloatingCard()
  }
  return {
    composingMessage,
    drawerOpen,
    showQuickActionMenu,
    navigationSize,
    isMobile,
    isHoverable,
    prefersReducedMotion,
    scrollToBehavior,
    scrollbarSize,
    initialize,
    setNavigationSize,
    overlays,
    setOverlay,
    clearOverlay,
    closeOverlay,
    getOverlays,
    floatingCard,
    lockFloatingCard,
    setFloatingCard,
    clearFloatingCard,
    contextMenu,
    setContextMenu,
    clearContextMenu,
    $reset,
  }
})
