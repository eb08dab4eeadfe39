import * as P from '#protocol'
import { LocatedError } from '../../util/errors.ts'

/** The one element within an element of the kind; nothing when there are more, or none. */
function onlyChild(element: P.Display.Element | undefined, kind: 'Root' | 'Block') {
  const held = element?.kind
  return held?.IsOfKind(kind) && held.value.values.length === 1 ? held.value.values[0] : undefined
}

function plainTextOf(root: P.Display.Element) {
  const line = onlyChild(onlyChild(root, 'Root'), 'Block')?.kind
  return line?.IsOfKind('Text') ? line.value.value : null
}

/** The rich text of a message. */
export class MessageElement {
  element: P.Display.Element | null = null
  /** Only of a single line without any formatting; null for every other text. */
  plainText: string | null = null
  constructor(element?: P.Display.Element) {
    if (element) this.setElement(element)
  }
  get root(): P.Display.Element | null {
    return this.element
  }
  setElement(element: P.Display.Element) {
    this.element = element
    this.plainText = plainTextOf(element)
  }
  update(element: P.Display.Element) {
    this.setElement(element)
  }
  equals(other: MessageElement) {
    return P.TorvelRuntime.same(this.element, other.element)
  }
}

export class EnsuredElement extends MessageElement {
  override get root(): P.Display.Element {
    if (!this.element) throw new LocatedError('EnsuredElement/root', 'Root is null.')
    return this.element
  }
}
