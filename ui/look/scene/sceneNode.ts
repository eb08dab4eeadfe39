import type * as P from '#protocol'
import type { InputState } from '../values/inputState.ts'
import { NodeDisplayKind } from '../values/kinds.ts'
import { IDENTITY, type Matrix, type Point } from '../values/matrix.ts'
import type { SceneGraph } from './sceneGraph.ts'

/**
 * A box of a look, where it stands in the tree and where it was placed last. It holds the box itself, not a copy.
 * Vue never wraps one: `Rendering.change` tells who shows something of it.
 */
export class SceneNode {
  /** The first one is painted first. */
  children: string[] = []
  inputState: InputState | null = null
  /** A drawn shape, from its own corner; null for a rounded rectangle. */
  svgPath: string | null = null
  scrollX = 0
  scrollY = 0
  /** The children must be placed anew. */
  isDirty = true

  // From here on written by `place` alone
  lastWidth = 0
  lastHeight = 0
  lastContentWidth = 0
  lastContentHeight = 0
  /** The left and the top padding. */
  lastContentOffsetX = 0
  lastContentOffsetY = 0
  /** The corner before turning, in the parent's own space. */
  lastOffset: Point = { x: 0, y: 0 }
  lastLocalMatrix: Matrix = IDENTITY
  /** From the box's own space to device pixels. */
  worldMatrix: Matrix = IDENTITY
  totalChildrenWidth = 0
  totalChildrenHeight = 0

  constructor(
    public parentNodeId: string | null,
    readonly element: P.Look.Element,
    readonly nodeId: string = crypto.randomUUID(),
  ) {}
  get __v_skip() {
    return true
  }
  get display(): P.Look.Display | null {
    return this.element.IsOfKind('Display') ? this.element.value : null
  }
  get displayKind() {
    const kind = this.display?.displayKind
    if (kind?.IsOfKind('Flex')) return NodeDisplayKind.Flex
    return kind?.IsOfKind('Grid') ? NodeDisplayKind.Grid : NodeDisplayKind.Static
  }
  get hasVerticalScroll() {
    return this.totalChildrenHeight > this.lastContentHeight + 0.5
  }
  get hasHorizontalScroll() {
    return this.totalChildrenWidth > this.lastContentWidth + 0.5
  }
  getChildNodes({ nodeMap }: SceneGraph) {
    return this.children.map(id => nodeMap.get(id)).filter(node => node !== undefined)
  }
}
