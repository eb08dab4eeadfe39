import { useEventListener } from '@vueuse/core'
import { computed, onScopeDispose, readonly, ref, shallowReadonly, shallowRef, watch } from 'vue'
import type * as P from '#protocol'
import { useAccountStore } from '#client/stores/account.ts'
import { ColorUtil } from '#ui/kit/base/colorUtil.ts'
import { useThemeStore } from '#ui/kit/base/theme.ts'
import { useAnimations } from '../scene/animations.ts'
import { hitTest } from '../scene/hitTest.ts'
import { Picture } from '../scene/picture.ts'
import { layoutScene } from '../scene/layoutScene.ts'
import { buildSceneGraph } from '../scene/sceneGraph.ts'
import { type Coordinate, convertCoordinate, CoordinateSpace } from '../values/coordinates.ts'
import { ToolMode } from '../values/kinds.ts'
import { IDENTITY, translation } from '../values/matrix.ts'
import { Camera } from './camera.ts'
import { useCanvasEventListeners } from './canvasListeners.ts'
import { useClipboard } from './clipboard.ts'
import type { Rendering } from './context.ts'
import { useDrawPath } from './draw/drawPath.ts'
import { FrameScheduler } from './frameScheduler.ts'
import { useSceneOperations } from './sceneOperations.ts'
import { useSelection } from './selection.ts'
import { useStoredSnappingGrid } from './storedSnappingGrid.ts'
import { type Tool, TOOLS } from './tools.ts'

export function createRendering({ rootDisplay }: { rootDisplay: P.Look.Display }): Rendering {
  const [accounts, theme] = [useAccountStore(), useThemeStore()]
  const themingContext = computed(() => ({
    accentColor: accounts.activeProfile?.accentColor.asRGB() ?? ColorUtil.DEFAULT_ACCENT_COLOR_AS_STRING,
    darkMode: theme.darkMode,
  }))

  // Frames
  const frames = new FrameScheduler()
  onScopeDispose(() => frames.stop())
  const needsRender = ref(true)
  const drawnFrames = ref(0)
  function markNeedsRender() {
    needsRender.value = true
    frames.requestLook()
  }
  /** Draws all canvases, for changes that affect each of them. */
  function redrawAll() {
    needsRender.value = true
    frames.requestAll()
  }
  watch(themingContext, redrawAll)

  // Coordinates
  const canvas = shallowRef<HTMLCanvasElement | null>(null)
  const containerRef = shallowRef<HTMLElement | null>(null)
  const camera = shallowRef(new Camera(null, redrawAll))
  const coordinateConversionContext = {
    get camera() {
      return camera.value
    },
    get containerMatrix() {
      const box = containerRef.value?.getBoundingClientRect()
      return box ? translation(box.left, box.top) : IDENTITY
    },
  }
  const snappingGrid = useStoredSnappingGrid()
  const lastPointerPosition = shallowRef<Coordinate | null>(null)

  // The scene
  const sceneGraph = buildSceneGraph(rootDisplay)
  const rootNode = computed(() => sceneGraph.nodeMap.get(sceneGraph.root ?? '') ?? null)
  let picture = new Picture()
  useEventListener(document.fonts, 'loadingdone', () => {
    picture = new Picture()
    markNeedsRender()
  })
  const animations = useAnimations()
  const updateLayout = () => canvas.value && layoutScene(sceneGraph, camera.value.viewOn(canvas.value))
  const operations = useSceneOperations({
    sceneGraph,
    coordinateConversionContext,
    snappingGrid,
    markNeedsRender,
    updateLayout,
    unselectNode: id => selection.unselectNode(id),
  })
  const selection = useSelection(sceneGraph, operations.structure, markNeedsRender)
  const draggingNodeId = ref<string | null>(null)

  // Introduction to an empty look
  const showIntroductionPrompt = ref(!rootDisplay.elements?.values.length)
  const openedAt = performance.now()
  watch([operations.structure, operations.edits], () => {
    if (performance.now() > openedAt + 1000) showIntroductionPrompt.value = false
  })

  const toolMode = ref(ToolMode.Select)
  const tool = computed<Tool>(() => TOOLS[toolMode.value])
  const drawPath = useDrawPath()
  const cursor = ref('initial')
  const showToolbars = ref(true)

  return {
    rootDisplay,
    frames,
    drawnFrames: readonly(drawnFrames),
    sceneGraph,
    rootNode,
    animations,
    ...operations,
    ...selection,
    ...useClipboard(sceneGraph, operations.addNode),
    ...useCanvasEventListeners(),

    canvas: shallowReadonly(canvas),
    setCanvas(element) {
      canvas.value = element
      camera.value = Camera.fromCamera(camera.value, element, redrawAll)
    },
    lastPointerPosition,
    showToolbars,
    toggleShowToolbars() {
      showToolbars.value = !showToolbars.value
    },
    showIntroductionPrompt: readonly(showIntroductionPrompt),

    camera,
    containerRef: shallowReadonly(containerRef),
    setContainerRef(element) {
      containerRef.value = element
    },
    coordinateConversionContext,
    snappingGrid,
    cursor: readonly(cursor),
    setCursor(name) {
      cursor.value = name
    },

    needsRender: readonly(needsRender),
    markNeedsRender,
    renderSceneGraph(context, time, isStale) {
      needsRender.value = false
      if (!sceneGraph.root) return console.warn('Root Id is null.')
      const view = camera.value.viewOn(context.canvas)
      const isMoving = animations.activeAnimations.size > 0
      animations.animate(sceneGraph, time)
      // Draw once more after the last step, when all boxes have their own values again.
      if (isMoving || animations.activeAnimations.size) redrawAll()
      layoutScene(sceneGraph, view)
      const [theming, dragging] = [themingContext.value, draggingNodeId.value]
      picture.paint(context, view, { graph: sceneGraph, theming, draggingNodeId: dragging }, isStale)
      drawnFrames.value++
    },
    hitTest(context, point) {
      if (!sceneGraph.root) {
        console.warn('Root Id is null.')
        return null
      }
      if (!rootNode.value) {
        console.warn('Root node not found.')
        return null
      }
      const { x, y } = convertCoordinate(coordinateConversionContext, point, CoordinateSpace.Container)
      if (needsRender.value) updateLayout()
      return hitTest(sceneGraph, context, { x: x * devicePixelRatio, y: y * devicePixelRatio })
    },
    themingContext,
    draggingNodeId: readonly(draggingNodeId),
    setDraggingNodeId(id) {
      draggingNodeId.value = id
      markNeedsRender()
    },

    drawPath,
    toolMode: readonly(toolMode),
    tool,
    useToolMode(mode) {
      toolMode.value = mode
      if (mode === ToolMode.Create) return
      lastPointerPosition.value = null
      drawPath.reset()
    },
  }
}
