import type { ComputedRef, Ref, ShallowRef } from 'vue'
import type * as P from '#protocol'
import { createInjectionContext } from '#ui/kit/base/injectionContext.ts'
import type { useAnimations } from '../scene/animations.ts'
import type { Hit } from '../scene/hitTest.ts'
import type { SceneGraph } from '../scene/sceneGraph.ts'
import type { SceneNode } from '../scene/sceneNode.ts'
import type { Theming } from '../scene/view.ts'
import type { Coordinate, CoordinateConversionContext } from '../values/coordinates.ts'
import type { ToolMode } from '../values/kinds.ts'
import type { SnappingGrid } from '../values/snappingGrid.ts'
import type { Camera } from './camera.ts'
import type { CanvasListeners } from './canvasListeners.ts'
import type { useDrawPath } from './draw/drawPath.ts'
import type { Frames } from './frames.ts'
import { createRendering } from './rendering.ts'
import type { Tool } from './tools.ts'

/** All that the canvases, bars and fields of one look share. */
export interface Rendering extends CanvasListeners {
  rootDisplay: P.Look.Display

  // What follows changes of the scene, whose nodes Vue never sees
  /** Boxes, their order and their kinds of input. */
  structure: Readonly<Ref<number>>
  /** Any change of a box. */
  edits: Readonly<Ref<number>>
  /** A frame was drawn: for what stands beside a box. */
  drawn: Readonly<Ref<number>>
  /** The one way to change a box: edits it, has it placed anew and drawn. */
  change(node: SceneNode, edit: () => void): void

  sceneGraph: SceneGraph
  rootNode: ComputedRef<SceneNode | null>
  getNode(id: string | null, assert: true): SceneNode
  getNode(id: string | null, assert?: boolean): SceneNode | null
  getNodeAndParent(id: string): { node: SceneNode; parent: SceneNode | null }
  assertNode(value: unknown): asserts value is SceneNode
  assertNodeHasParent(value: unknown): asserts value is SceneNode & { parentNodeId: string }
  /** Gives the new node's id. A drawn shape has its points where `x` and `y` of the parent's children count from. */
  addNode(parentId: string, position?: Coordinate, node?: SceneNode, svgPath?: string): string
  deleteNode(id: string): void
  arrangeNodeForward(id: string): void
  arrangeNodeBackward(id: string): void
  setNodeText(id: string, text: P.Look.Element): void

  canvas: Readonly<ShallowRef<HTMLCanvasElement | null>>
  setCanvas(canvas: HTMLCanvasElement | null): void
  lastPointerPosition: ShallowRef<Coordinate | null>
  showToolbars: Ref<boolean>
  toggleShowToolbars(): void
  showIntroductionPrompt: Readonly<Ref<boolean>>

  camera: ShallowRef<Camera>
  containerRef: Readonly<ShallowRef<HTMLElement | null>>
  setContainerRef(element: HTMLElement | null): void
  /** Looked up when it is asked for: the page may have moved. */
  coordinateConversionContext: CoordinateConversionContext
  snappingGrid: Ref<SnappingGrid>
  cursor: Readonly<Ref<string>>
  setCursor(cursor: string): void

  /** What `useCanvasRenderLoop` draws in. */
  frames: Frames
  needsRender: Readonly<Ref<boolean>>
  markNeedsRender(): void
  renderSceneGraph(context: CanvasRenderingContext2D, time: number, isStale?: boolean): void
  hitTest(context: CanvasRenderingContext2D, point: Coordinate): Hit | null
  themingContext: ComputedRef<Theming>
  animations: ReturnType<typeof useAnimations>
  draggingNodeId: Readonly<Ref<string | null>>
  setDraggingNodeId(id: string | null): void

  selectedNodeIds: Readonly<ShallowRef<ReadonlySet<string>>>
  selectedNodes: ComputedRef<SceneNode[]>
  selectNode(node: SceneNode | string): void
  unselectNode(node: SceneNode | string): boolean
  unselectAll(): void
  hoveredNodeId: Readonly<Ref<string | null>>
  setHoveredNode(id: string | null): void
  clipboard: Readonly<ShallowRef<SceneGraph | null>>
  copyNode(node: SceneNode): void
  /** Gives the id of the copy; null while nothing was copied. */
  pasteNode(parentId: string, position?: Coordinate): string | null

  drawPath: ReturnType<typeof useDrawPath>
  toolMode: Readonly<Ref<ToolMode>>
  /** What the chosen one can do. */
  tool: ComputedRef<Tool>
  useToolMode(mode: ToolMode): void
}

export const { provideContext: provideRenderingContext, injectContext: injectRenderingContext } =
  createInjectionContext<{ rootDisplay: P.Look.Display }, Rendering>('Rendering', createRendering)
