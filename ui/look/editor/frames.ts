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
export class Frames {
  private readonly steps = new Set<FrameStep>()
  private readonly asked = new Set<FrameStep>()
  private frame = 0

  add(step: FrameStep) {
    this.steps.add(step)
    this.ask(step)
  }
  remove(step: FrameStep) {
    this.steps.delete(step)
    this.asked.delete(step)
    if (!this.asked.size) this.stop()
  }
  ask(step: FrameStep) {
    if (!this.steps.has(step)) return
    this.asked.add(step)
    this.frame ||= requestAnimationFrame(this.run)
  }
  askForLook() {
    for (const step of this.steps) if (step.followsLook) this.ask(step)
  }
  askForAll() {
    for (const step of this.steps) this.ask(step)
  }
  stop() {
    cancelAnimationFrame(this.frame)
    this.frame = 0
  }
  private readonly run = (time: number) => {
    this.frame = 0
    for (const step of this.steps)
      if (this.asked.delete(step))
        try {
          step.draw(time)
        } catch (error) {
          logError(error)
        }
  }
}
