/** Creates an offscreen canvas that keeps a copy of another canvas. Canvases without a size aren't copied. */
export function createCanvasBuffer({ width, height } = { width: 0, height: 0 }) {
  const bufferCanvas = new OffscreenCanvas(width, height)
  return {
    bufferCanvas,
    renderToBuffer(canvas: HTMLCanvasElement | OffscreenCanvas) {
      bufferCanvas.width = canvas.width
      bufferCanvas.height = canvas.height
      if (canvas.width && canvas.height) bufferCanvas.getContext('2d')!.drawImage(canvas, 0, 0)
    },
    drawBufferToCanvas(context: CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D) {
      if (bufferCanvas.width && bufferCanvas.height) context.drawImage(bufferCanvas, 0, 0)
    },
  }
}
