import { useDevicePixelRatio, useEventListener } from '@vueuse/core'
import { onBeforeUnmount, onMounted, type Ref, shallowRef, watch } from 'vue'
import { pointerCoordinate } from '../values/coordinates.ts'
import { multiply, scaling } from '../values/matrix.ts'
import { createCanvasBuffer } from './canvasBuffer.ts'
import { injectRenderingContext } from './context.ts'
import { useElementSize } from './elements.ts'

interface Options {
  /** Draws one frame, in Canvas space, on an empty canvas, or on the last frame if that is kept and not stale. */
  renderFn(context: CanvasRenderingContext2D, time: number, isStale: boolean): void
  keepsLastFrame?: boolean
  /** False while there is nothing to draw: an empty canvas then costs nothing. */
  hasPicture?(): boolean
  /** Draw it anew whenever the look is drawn. */
  followsLook?: boolean
}

/** Keeps a canvas as sharp as the screen, and draws it when a frame was asked for. */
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
      // Not every change of the screen is told.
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
  const requestFrame = () => rendering.frames.ask(step)

  let fittedTo = 0
  function fitToScreen() {
    const element = canvas.value
    if (!element) return
    isStale = true
    fittedTo = devicePixelRatio
    // The old picture stays until the next frame.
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
  /** What is under the pointer, once there is something to ask. */
  const hitAt = (event: MouseEvent) =>
    canvasRenderingContext.value && rendering.hitTest(canvasRenderingContext.value, pointerCoordinate(event))
  return { canvasRenderingContext, hitAt, requestFrame }
}
