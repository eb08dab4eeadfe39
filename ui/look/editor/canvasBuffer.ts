/** A canvas off the screen, to keep a picture of another one. One without a size has none. */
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
