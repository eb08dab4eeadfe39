import { useDevicePixelRatio, useEventListener } from '@vueuse/core'
import { onBeforeUnmount, onMounted, type Ref, shallowRef, watch } from 'vue'
import { pointerCoordinate } from '../values/coordinates.ts'
import { multiply, scaling } from '../values/matrix.ts'
import { createCanvasBuffer } from './canvasBuffer.ts'
import { injectRenderingContext } from './context.ts'
import { useElementSize } from './elements.ts'

interface Options {
  /**
   * Draws a frame in Canvas coordinates. The canvas is empty, or shows the last frame if `keepsLastFrame` is set and
   * `isStale` is false.
   */
  renderFn(context: CanvasRenderingContext2D, time: number, isStale: boolean): void
  keepsLastFrame?: boolean
  /** Returns false while there is nothing to draw, so that an empty canvas isn't drawn again. */
  hasPicture?(): boolean
  /** Whether to draw this canvas whenever the look is drawn. */
  followsLook?: boolean
}

/** Keeps the resolution of a canvas in sync with the screen, and draws requested frames. */
export function useCanvasRenderLoop(
  canvas: Readonly<Ref<HTMLCanvasElement | null>>,
  { renderFn, keepsLastFrame, hasPicture = () => true, followsLook }: Options,
) {
  const rendering = injectRenderingContext()
  const canvasRenderingContext = shallowRef<CanvasRenderingContext2D | null>(null)
  const { width, height } = useElementSize(canvas)
  const { pixelRatio } = useDevicePixelRatio()
  const { renderToBuffer, drawBufferToCanvas } = createCanvasBuffer()
  let isStale = true
  let isEmpty = false
  const step = {
    followsLook,
    draw(time: number) {
      const context = canvasRenderingContext.value
      if (!context?.canvas.width || !context.canvas.height) return
      // Not every change of the pixel ratio triggers an event.
      if (fittedTo !== devicePixelRatio) fitToScreen()
      const wasEmpty = isEmpty
      isEmpty = !hasPicture()
      if (isEmpty && wasEmpty && !isStale) return
      context.resetTransform()
      if (!keepsLastFrame) context.clearRect(0, 0, context.canvas.width, context.canvas.height)
      context.setTransform(...multiply(scaling(devicePixelRatio), rendering.camera.value.matrix))
      if (!isEmpty) renderFn(context, time, isStale)
      isStale = false
    },
  }
  const requestFrame = () => rendering.frames.request(step)

  let fittedTo = 0
  function fitToScreen() {
    const element = canvas.value
    if (!element) return
    isStale = true
    fittedTo = devicePixelRatio
    // Keep the old picture until the next frame.
    renderToBuffer(element)
    element.width = Math.round(width.value * devicePixelRatio)
    element.height = Math.round(height.value * devicePixelRatio)
    canvasRenderingContext.value ??= element.getContext('2d')
    if (canvasRenderingContext.value) drawBufferToCanvas(canvasRenderingContext.value)
  }
  function resize() {
    fitToScreen()
    requestFrame()
  }
  onMounted(() => {
    rendering.frames.add(step)
    watch([width, height, pixelRatio], resize, { immediate: true, flush: 'post' })
  })
  onBeforeUnmount(() => rendering.frames.remove(step))
  useEventListener(canvas, 'contextlost', () => (canvasRenderingContext.value = null))
  useEventListener(canvas, 'contextrestored', resize)
  /** Returns what is under the pointer, or null without a rendering context. */
  const hitAt = (event: MouseEvent) =>
    canvasRenderingContext.value && rendering.hitTest(canvasRenderingContext.value, pointerCoordinate(event))
  return { canvasRenderingContext, hitAt, requestFrame }
}
