import { type Ref, ref } from 'vue'
import * as P from '#protocol'
import { LocatedError } from '#client/util/errors.ts'
import { invalidatePaintedArea } from '../scene/paintedArea.ts'
import { SceneNode } from '../scene/sceneNode.ts'
import type { SceneGraph } from '../scene/sceneGraph.ts'
import type { Coordinate, CoordinateConversionContext } from '../values/coordinates.ts'
import { defaultSolidColor } from '../values/defaults.ts'
import { NEW_NODE_SIZE } from '../values/geometry.ts'
import type { Point } from '../values/matrix.ts'
import type { SnappingGrid } from '../values/snappingGrid.ts'
import { pixels } from '../values/units.ts'
import { toParentContentPoint } from './parentContentPoint.ts'

interface Options {
  sceneGraph: SceneGraph
  coordinateConversionContext: CoordinateConversionContext
  snappingGrid: Ref<SnappingGrid>
  markNeedsRender(): void
  /** Updates the layout without waiting for the next frame. */
  updateLayout(): void
  unselectNode(id: string): void
}
type Child = SceneNode & { parentNodeId: string }

function assertNode(value: unknown): asserts value is SceneNode {
  if (!(value instanceof SceneNode)) throw new LocatedError('assertNode', 'Node is not defined.')
}
function assertNodeHasParent(value: unknown): asserts value is Child {
  assertNode(value)
  if (value.parentNodeId === null) throw new LocatedError('assertNodeHasParent', 'Node has no parent.')
}

/** Operations that add, delete and reorder boxes, or change their text. For all other changes, there is `change`. */
export function useSceneOperations(options: Options) {
  const { sceneGraph, coordinateConversionContext, snappingGrid, markNeedsRender, updateLayout, unselectNode } = options
  const { nodeMap } = sceneGraph
  const structure = ref(0)
  const edits = ref(0)

  function getNode(id: string | null, assert: true): SceneNode
  function getNode(id: string | null, assert?: boolean): SceneNode | null
  function getNode(id: string | null, assert = false) {
    const node = nodeMap.get(id ?? '') ?? null
    if (assert) assertNode(node)
    return node
  }
  function getNodeAndParent(id: string) {
    const node = getNode(id, true)
    return { node, parent: getNode(node.parentNodeId) }
  }
  function change(node: SceneNode, edit: () => void) {
    const input = node.inputState?.kind
    edit()
    invalidatePaintedArea(node)
    node.isDirty = true
    if (node.inputState?.kind !== input) structure.value++
    edits.value++
    markNeedsRender()
  }
  function changeStructure(node: SceneNode, edit: () => void) {
    change(node, edit)
    structure.value++
  }

  /** Returns the corner of a new box whose center is at the point, limited to the scrollable area of the parent. */
  function cornerAt(parent: SceneNode, position: Coordinate): Point {
    const middle = toParentContentPoint(coordinateConversionContext, parent, position)
    const half = NEW_NODE_SIZE / 2
    const wanted = { x: Math.round(middle.x - half), y: Math.round(middle.y - half) }
    const { x, y } = snappingGrid.value.snapPointToGrid(wanted)
    const within = (at: number, ...lengths: number[]) => Math.max(Math.min(at, Math.max(...lengths) - NEW_NODE_SIZE), 0)
    return {
      x: within(x, parent.lastContentWidth, parent.totalChildrenWidth),
      y: within(y, parent.lastContentHeight, parent.totalChildrenHeight),
    }
  }
  function createNode(parentId: string) {
    const display = new P.Look.Display({
      background: P.Look.Background.Solid(defaultSolidColor()),
      displayKind: P.Look.DisplayKind.Static(),
      elements: new P.Look.Elements(),
      width: pixels(NEW_NODE_SIZE),
      height: pixels(NEW_NODE_SIZE),
    })
    return new SceneNode(parentId, P.Look.Element.Display(display))
  }
  function addNode(parentId: string, position?: Coordinate, node = createNode(parentId), svgPath?: string) {
    const parent = getNode(parentId, true)
    updateLayout()
    if (svgPath) node.setSVGPath(svgPath)
    else if (position) {
      const { x, y } = cornerAt(parent, position)
      node.setX(pixels(x))
      node.setY(pixels(y))
    }
    changeStructure(parent, () => {
      nodeMap.set(node.nodeId, node)
      parent.addChild(node)
    })
    return node.nodeId
  }
  function deleteNode(id: string) {
    const node = getNode(id, true)
    assertNodeHasParent(node)
    const parent = getNode(node.parentNodeId, true)
    const elements = parent.display?.elements?.values
    if (!elements?.length) throw new LocatedError('deleteNode', 'Parent node has no children.')
    const index = elements.indexOf(node.element)
    if (index < 0) throw new LocatedError('deleteNode', "Node not found in parent node's children.")
    changeStructure(parent, () => {
      elements.splice(index, 1)
      parent.removeChild(id)
      forget(node)
    })
  }
  function forget(node: SceneNode) {
    for (const child of node.getChildNodes(sceneGraph)) forget(child)
    nodeMap.delete(node.nodeId)
    unselectNode(node.nodeId)
  }
  const arrange = (location: string, move: (parent: SceneNode, id: string) => void) => (id: string) => {
    const { parent } = getNodeAndParent(id)
    if (!parent) throw new LocatedError(location, 'Node has no parent.')
    changeStructure(parent, () => move(parent, id))
  }
  function setNodeText(id: string, text: P.Look.Element) {
    const node = getNode(id, true)
    change(node, () => node.setText(text))
  }
  return {
    structure,
    edits,
    change,
    getNode,
    getNodeAndParent,
    assertNode,
    assertNodeHasParent,
    addNode,
    deleteNode,
    arrangeNodeForward: arrange('arrangeNodeForward', (parent, id) => parent.arrangeChildForward(id, sceneGraph)),
    arrangeNodeBackward: arrange('arrangeNodeBackward', (parent, id) => parent.arrangeChildBackward(id, sceneGraph)),
    setNodeText,
  }
}
