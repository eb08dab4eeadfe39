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
import type { FrameScheduler } from './frameScheduler.ts'
import { createRendering } from './rendering.ts'
import type { Tool } from './tools.ts'

/** State and operations that the canvases, toolbars and fields of a look share. */
export interface Rendering extends CanvasListeners {
  rootDisplay: P.Look.Display

  // Counters to watch for changes of the scene, whose nodes aren't reactive
  /** Increases when boxes, their order or their kinds of input change. */
  structure: Readonly<Ref<number>>
  /** Increases with each change of a box. */
  edits: Readonly<Ref<number>>
  /** Increases with each drawn frame, for elements that are positioned next to a box. */
  drawnFrames: Readonly<Ref<number>>
  /** Applies a change to a box, and requests its layout and drawing. Boxes must not be changed in any other way. */
  change(node: SceneNode, edit: () => void): void

  sceneGraph: SceneGraph
  rootNode: ComputedRef<SceneNode | null>
  getNode(id: string | null, assert: true): SceneNode
  getNode(id: string | null, assert?: boolean): SceneNode | null
  getNodeAndParent(id: string): { node: SceneNode; parent: SceneNode | null }
  assertNode(value: unknown): asserts value is SceneNode
  assertNodeHasParent(value: unknown): asserts value is SceneNode & { parentNodeId: string }
  /** Returns the ID of the new node. The points of a drawn shape use the coordinates of the parent's children. */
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
  /** Always up to date: the position on the page is read on each access. */
  coordinateConversionContext: CoordinateConversionContext
  snappingGrid: Ref<SnappingGrid>
  cursor: Readonly<Ref<string>>
  setCursor(cursor: string): void

  /** Schedules the frames of `useCanvasRenderLoop`. */
  frames: FrameScheduler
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
  /** Returns the ID of the copy, or null if nothing was copied. */
  pasteNode(parentId: string, position?: Coordinate): string | null

  drawPath: ReturnType<typeof useDrawPath>
  toolMode: Readonly<Ref<ToolMode>>
  /** What the active tool can do. */
  tool: ComputedRef<Tool>
  useToolMode(mode: ToolMode): void
}

export const { provideContext: provideRenderingContext, injectContext: injectRenderingContext } =
  createInjectionContext<{ rootDisplay: P.Look.Display }, Rendering>('Rendering', createRendering)
