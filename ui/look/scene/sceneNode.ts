import type * as P from '#protocol'
import type { InputState } from '../values/inputState.ts'
import { NodeDisplayKind } from '../values/kinds.ts'
import { IDENTITY, type Matrix, type Point } from '../values/matrix.ts'
import type { AnimatedValues } from './animatedValues.ts'
import { inputPathOf } from './inputs/inputPath.ts'
import { scrollbarPathsOf } from './inputs/scrollbars.ts'
import { outlineOf } from './outline.ts'
import type { SceneGraph } from './sceneGraph.ts'
import { NodeBackground } from './style/nodeBackground.ts'
import { NodeBorder } from './style/nodeBorder.ts'
import { NodeBoxShadow } from './style/nodeBoxShadow.ts'
import { NodeCornerCurvature } from './style/nodeCornerCurvature.ts'
import type { Size } from './view.ts'

/**
 * A box of a look, where it stands in the tree and where it was placed last. It holds the box itself, not a copy.
 * Vue never wraps one: `Rendering.change` tells who shows something of it.
 */
export class SceneNode {
  readonly background: NodeBackground
  readonly border: NodeBorder
  readonly boxShadow: NodeBoxShadow
  readonly cornerCurvature: NodeCornerCurvature
  /** The first one is painted first. */
  children: string[] = []
  inputState: InputState | null = null
  /** A drawn shape, from its own corner; null for a rounded rectangle. */
  svgPath: string | null = null
  scrollX = 0
  scrollY = 0
  /** The children must be placed anew. */
  isDirty = true
  /** They stand in for the box's own while it is animated. */
  animatedValues: AnimatedValues | null = null

  // From here on written by `place` alone
  /** What percentages refer to: the parent's content box, or the canvas. */
  lastParentSize: Size = { width: 0, height: 0 }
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
  ) {
    this.background = new NodeBackground(element)
    this.border = new NodeBorder(element)
    this.boxShadow = new NodeBoxShadow(element)
    this.cornerCurvature = new NodeCornerCurvature(element)
  }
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
  /** The outline in the box's own space, made when asked for. */
  get path() {
    return outlineOf(this)
  }
  /** Where its input can be hit, in its content's space. */
  get inputPath() {
    return inputPathOf(this)
  }
  /** In the box's own space. */
  get scrollbarPaths() {
    return scrollbarPathsOf(this)
  }
  getChildNodes({ nodeMap }: SceneGraph) {
    return this.children.map(id => nodeMap.get(id)).filter(node => node !== undefined)
  }
}
