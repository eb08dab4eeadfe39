import { logError } from '#client/util/errors.ts'

interface FrameStep {
  draw(time: number): void
  /** Whether this step is drawn whenever the look is, like marks on its boxes. */
  followsLook?: boolean
}

/**
 * Draws all canvases of a look in one animation frame, in the order in which they were added. Requests no frame unless
 * a canvas needs one.
 */
export class FrameScheduler {
  private readonly steps = new Set<FrameStep>()
  private readonly requested = new Set<FrameStep>()
  private frame = 0

  add(step: FrameStep) {
    this.steps.add(step)
    this.request(step)
  }
  remove(step: FrameStep) {
    this.steps.delete(step)
    this.requested.delete(step)
    if (!this.requested.size) this.stop()
  }
  request(step: FrameStep) {
    if (!this.steps.has(step)) return
    this.requested.add(step)
    this.frame ||= requestAnimationFrame(this.run)
  }
  requestLook() {
    for (const step of this.steps) if (step.followsLook) this.request(step)
  }
  requestAll() {
    for (const step of this.steps) this.request(step)
  }
  stop() {
    cancelAnimationFrame(this.frame)
    this.frame = 0
  }
  private readonly run = (time: number) => {
    this.frame = 0
    for (const step of this.steps)
      if (this.requested.delete(step))
        try {
          step.draw(time)
        } catch (error) {
          logError(error)
        }
  }
}
