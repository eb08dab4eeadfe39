import * as P from '#protocol'
import { LocatedError } from '../../util/errors.ts'

/** Returns the only child of an element of the given kind, or undefined if it doesn't have exactly one. */
function onlyChild(element: P.Display.Element | undefined, kind: 'Root' | 'Block') {
  const content = element?.kind
  return content?.IsOfKind(kind) && content.value.values.length === 1 ? content.value.values[0] : undefined
}

function plainTextOf(root: P.Display.Element) {
  const line = onlyChild(onlyChild(root, 'Root'), 'Block')?.kind
  return line?.IsOfKind('Text') ? line.value.value : null
}

/** The rich text of a message. */
export class MessageElement {
  element: P.Display.Element | null = null
  /** The text if it is a single line without formatting, otherwise null. */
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
