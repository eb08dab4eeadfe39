import type * as P from '#protocol'
import { unbuilt } from '../../unbuilt.ts'
import { LocatedError } from '../../util/errors.ts'

/** The rich text of a message, and its plain text when it is a single line without anything else. */
export class MessageElement {
  element: P.Display.Element | null = null
  plainText: string | null = null
  constructor(element?: P.Display.Element) {
    if (element) this.setElement(element)
  }
  get root(): P.Display.Element | null {
    return this.element
  }
  setElement(_element: P.Display.Element): void {
    unbuilt()
  }
  update(element: P.Display.Element) {
    this.setElement(element)
  }
}

export class EnsuredElement extends MessageElement {
  override get root(): P.Display.Element {
    if (!this.element) throw new LocatedError('EnsuredElement/root', 'Root is null.')
    return this.element
  }
}
