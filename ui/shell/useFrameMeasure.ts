import { useEventListener } from '@vueuse/core'
import { nextTick, onMounted, onScopeDispose, reactive, watch } from 'vue'
import { useConnectionStore } from '#client/session/connection.ts'
import { useBusEvent } from '#ui/kit/base/eventBus.ts'
import { useMediaQuery } from '#ui/kit/base/useMediaQuery.ts'

/** Returns the sizes for the layout of the frame as CSS properties. */
export function useFrameMeasure() {
  const style = reactive({ '--app-width': `${window.innerWidth}px`, '--status-bar-height': '0px' })
  const timers = new Set<ReturnType<typeof setTimeout>>()
  const after = (ms: number, work: () => void) => timers.add(setTimeout(work, ms))
  onScopeDispose(() => {
    for (const timer of timers) clearTimeout(timer)
  })

  async function measure() {
    await nextTick()
    after(0, () => {
      style['--app-width'] = `${window.innerWidth}px`
      style['--status-bar-height'] = `${document.getElementById('status-banner')?.offsetHeight ?? 0}px`
    })
  }
  useEventListener(window, 'resize', measure)
  useBusEvent('STATUS_BANNER_MOUNTED', measure)
  watch(() => useConnectionStore().showBanner, measure, { immediate: true })
  const { matches: isPortrait } = useMediaQuery('(orientation: portrait)')
  watch(isPortrait, async () => {
    await nextTick()
    after(100, measure)
  })
  onMounted(() => {
    for (let ms = 0; ms <= 1400; ms += 200) after(ms, measure)
  })
  return style
}
