import * as P from '#protocol'
import { LocatedError } from '#client/util/errors.ts'
import type { InputState } from '../values/inputState.ts'
import { NodeDisplayKind } from '../values/kinds.ts'
import { IDENTITY, type Matrix, type Point } from '../values/matrix.ts'
import { degrees, pixels, unitToPixels } from '../values/units.ts'
import type { AnimatedValues } from './animatedValues.ts'
import type { AnimationConfig } from './animations.ts'
import { inputPathOf } from './inputs/inputPath.ts'
import { SCROLLBAR_WIDTH } from './inputs/measures.ts'
import { scrollbarPathsOf } from './inputs/scrollbars.ts'
import { outlineOf } from './outline.ts'
import type { LayoutConstraints } from './layoutScene.ts'
import type { SceneGraph } from './sceneGraph.ts'
import { NodeBackground } from './style/nodeBackground.ts'
import { NodeBorder } from './style/nodeBorder.ts'
import { NodeBoxShadow } from './style/nodeBoxShadow.ts'
import { NodeCornerCurvature } from './style/nodeCornerCurvature.ts'
import { NodeTransformations } from './style/nodeTransformations.ts'
import { SVGManipulator } from './svgManipulator.ts'
import { computeHTML } from './textHTML.ts'
import type { Size } from './view.ts'

const INITIAL_CONSTRAINTS: LayoutConstraints = { size: { width: 0, height: 0 }, x: 0, y: 0, slots: null }
const isBox = (element: P.Look.Element) => element.IsOfKind('Display')

/**
 * A box of a look, with its place in the tree and its last layout. It references the box itself, not a copy. Vue never
 * makes it reactive: `Rendering.change` notifies the components that show a part of it.
 */
export class SceneNode {
  readonly display: P.Look.Display | null
  readonly background: NodeBackground
  readonly border: NodeBorder
  readonly boxShadow: NodeBoxShadow
  readonly cornerCurvature: NodeCornerCurvature
  readonly transformations: NodeTransformations
  /** IDs of the children, in painting order. */
  children: string[] = []
  inputState: InputState | null = null
  /** Path of a drawn shape, relative to its top left corner; null for a rounded rectangle. */
  svgPath: string | null = null
  scrollX = 0
  scrollY = 0
  /** Whether the box and its children need a new layout. */
  isDirty = true
  /** Values that override the box's own during an animation. */
  animatedValues: AnimatedValues | null = null
  private text: { of?: P.Look.Elements; html: string | null } | null = null

  // The following fields are written only by `layoutScene`.
  lastWidth = 0
  lastHeight = 0
  lastContentWidth = 0
  lastContentHeight = 0
  /** Left and top padding, in pixels. */
  lastContentOffsetX = 0
  lastContentOffsetY = 0
  /** Top left corner before the rotation, in the parent's local space. */
  lastOffset: Point = { x: 0, y: 0 }
  lastLocalMatrix: Matrix = IDENTITY
  /** Transforms the parent's local space to device pixels. */
  lastOuterMatrix: Matrix | null = null
  /** Transforms the box's local space to device pixels. */
  worldMatrix: Matrix = IDENTITY
  totalChildrenWidth = 0
  totalChildrenHeight = 0
  hasVerticalScroll = false
  hasHorizontalScroll = false
  /** Layout constraints that the parent gave the box; `childConstraints` has those for its children. */
  lastConstraints: LayoutConstraints | null = null
  childConstraints = INITIAL_CONSTRAINTS

  constructor(
    public parentNodeId: string | null,
    readonly element: P.Look.Element,
    readonly nodeId: string = crypto.randomUUID(),
  ) {
    this.display = element.IsOfKind('Display') ? element.value : null
    this.background = new NodeBackground(element)
    this.border = new NodeBorder(element)
    this.boxShadow = new NodeBoxShadow(element)
    this.cornerCurvature = new NodeCornerCurvature(element)
    this.transformations = new NodeTransformations(element)
  }
  static fromSVGPath(parentNodeId: string | null, element: P.Look.Element, svgPath: string, nodeId?: string) {
    const node = new SceneNode(parentNodeId, element, nodeId)
    node.setSVGPath(svgPath)
    return node
  }
  get __v_skip() {
    return true
  }
  get displayKind() {
    const kind = this.display?.displayKind
    if (kind?.IsOfKind('Flex')) return NodeDisplayKind.Flex
    return kind?.IsOfKind('Grid') ? NodeDisplayKind.Grid : NodeDisplayKind.Static
  }
  /** Size that percentages refer to: that of the parent's content box or, for the root, of the canvas. */
  get lastParentSize(): Size {
    return (this.lastConstraints ?? INITIAL_CONSTRAINTS).size
  }
  /** Outline in the box's local space, created on each access. */
  get path() {
    return outlineOf(this)
  }
  /** Size of the area that shows the children: the box without its scrollbars. */
  get scrollport(): Size {
    return {
      width: Math.max(this.lastWidth - (this.hasVerticalScroll ? SCROLLBAR_WIDTH : 0), 0),
      height: Math.max(this.lastHeight - (this.hasHorizontalScroll ? SCROLLBAR_WIDTH : 0), 0),
    }
  }
  /** Hit area of the input, in coordinates of the content box. */
  get inputPath() {
    return inputPathOf(this)
  }
  /** Scrollbars in the box's local space. */
  get scrollbarPaths() {
    return scrollbarPathsOf(this)
  }
  /** Returns null, since no box is animated yet. */
  getAnimationConfig(): AnimationConfig | null {
    return null
  }

  getDimensions(parent: Size, animated?: AnimatedValues | null): Size {
    const width = animated?.width ?? this.display?.width
    const height = animated?.height ?? this.display?.height
    return {
      width: width ? unitToPixels(width, parent.width) : 0,
      height: height ? unitToPixels(height, parent.height) : 0,
    }
  }
  /** Returns the box's own position, relative to the parent's content box. */
  getOffset(parent: Size): Point {
    const { x, y } = this.display ?? {}
    return { x: x ? unitToPixels(x, parent.width) : 0, y: y ? unitToPixels(y, parent.height) : 0 }
  }
  /**
   * Returns the offset from the root's corner for the snapping grid, which ignores paddings, scrolling and rotation.
   */
  getParentRootOffset({ nodeMap }: SceneGraph): Point {
    const offset = { x: 0, y: 0 }
    for (let node: SceneNode = this; node.parentNodeId !== null;) {
      const parent = nodeMap.get(node.parentNodeId)
      if (!parent) break
      const { x, y } = node.getOffset({ width: parent.lastWidth, height: parent.lastHeight })
      offset.x += x
      offset.y += y
      node = parent
    }
    return offset
  }
  setX(x: P.Look.Unit) {
    if (this.display) this.display.x = x
  }
  setY(y: P.Look.Unit) {
    if (this.display) this.display.y = y
  }
  setWidth(width: P.Look.Unit) {
    if (this.display) this.display.width = width
  }
  setHeight(height: P.Look.Unit) {
    if (this.display) this.display.height = height
  }
  setRotation(angle: number) {
    if (!this.display) return
    const whole = Math.round(angle) % 360
    const rotation = degrees(whole < 0 ? whole + 360 : whole)
    this.display.transform = new P.Look.Transform({ ...this.display.transform, rotation })
  }
  /** Sets the drawn shape, and gives the box its position and size. */
  setSVGPath(svgPath: string | null) {
    if (!this.display) return
    if (svgPath === null) {
      this.svgPath = null
      return
    }
    const shape = new SVGManipulator(svgPath)
    const { x, y, width, height } = shape.bounds()
    this.setX(pixels(x))
    this.setY(pixels(y))
    this.setWidth(pixels(width))
    this.setHeight(pixels(height))
    this.svgPath = shape.translate(-x, -y).build()
  }
  scrollBy(x: number, y: number) {
    this.scrollTo(this.scrollX + x, this.scrollY + y)
  }
  scrollTo(x: number, y: number) {
    this.scrollX = Math.max(Math.min(x, this.totalChildrenWidth - this.lastContentWidth), 0)
    this.scrollY = Math.max(Math.min(y, this.totalChildrenHeight - this.lastContentHeight), 0)
  }

  getChildNodes({ nodeMap }: SceneGraph) {
    return this.children.map(id => nodeMap.get(id)).filter(node => node !== undefined)
  }
  markAsDirty(graph: SceneGraph) {
    this.isDirty = true
    for (const child of this.getChildNodes(graph)) child.markAsDirty(graph)
  }
  /** Appends a child. The caller must add its node to the graph. */
  addChild(child: SceneNode) {
    this.children = [...this.children, child.nodeId]
    if (this.display) (this.display.elements ??= new P.Look.Elements()).values.push(child.element)
    this.isDirty = true
  }
  /** Removes a child, but leaves its element in the look. */
  removeChild(id: string) {
    this.children = this.children.filter(child => child !== id)
    this.isDirty = true
  }
  arrangeChildBackward(id: string, graph: SceneGraph) {
    this.swapChild(id, -1, graph, 'SceneNode/arrangeChildBackward', 'Child is already at the beginning of the list.')
  }
  arrangeChildForward(id: string, graph: SceneGraph) {
    this.swapChild(id, 1, graph, 'SceneNode/arrangeChildForward', 'Child is already at the end of the list.')
  }
  /** Swaps two adjacent children and their elements, since copies are made from the elements. */
  private swapChild(id: string, step: 1 | -1, { nodeMap }: SceneGraph, location: string, atEnd: string) {
    const at = this.children.indexOf(id)
    if (at < 0) throw new LocatedError(location, `No child with id ${id}`)
    const other = this.children[at + step]
    if (other === undefined) throw new LocatedError(location, atEnd)
    this.children = this.children.with(at, other).with(at + step, id)
    const elements = this.display?.elements?.values ?? []
    const [index, otherIndex] = [id, other].map(child =>
      elements.indexOf(nodeMap.get(child)?.element as P.Look.Element),
    )
    if (index! >= 0 && otherIndex! >= 0)
      [elements[index!], elements[otherIndex!]] = [elements[otherIndex!]!, elements[index!]!]
    this.isDirty = true
  }

  /** Replaces all content except child boxes. */
  setText(text: P.Look.Element) {
    if (!this.display || !text.IsOfKind('Display')) return
    const boxes = this.display.elements?.values.filter(isBox) ?? []
    this.display.elements = new P.Look.Elements([...boxes, ...(text.value.elements?.values ?? [])])
    this.isDirty = true
  }
  /** Returns the box's element if it contains rich text. */
  getTextRoot() {
    return this.display?.elements?.values.some(element => !isBox(element)) ? this.element : null
  }
  /** HTML of the text, or null without one. It is cached until `setText` replaces the text. */
  get textHTML() {
    const elements = this.display?.elements
    if (!this.text || this.text.of !== elements) {
      const root = this.getTextRoot()
      this.text = { of: elements, html: root && computeHTML(root) }
    }
    return this.text.html
  }
}
