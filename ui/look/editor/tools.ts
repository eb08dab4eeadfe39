import { t } from '#ui/kit/i18n/i18n.ts'
import type { Hit } from '../scene/hitTest.ts'
import { ToolMode } from '../values/kinds.ts'
import type { Rendering } from './context.ts'
import { useCreateTool } from './createTool.ts'
import { useDrawTool } from './draw/drawTool.ts'
import { useSelectTool } from './selectTool.ts'

/** Event handlers of a tool on the `ManipulationCanvas`. They return true to keep an event from the canvas below. */
export interface Manipulation {
  click?(event: PointerEvent): boolean
  press?(event: PointerEvent): boolean
  move?(event: PointerEvent): boolean
  /** Called for every tool, even if another one is active. This is also true of `leave`. */
  release?(): void
  leave?(): void
  paint?(context: CanvasRenderingContext2D): void
}
export interface ManipulationSurface {
  hitAt(event: PointerEvent): Hit | null
  requestFrame(): void
}

export interface Tool {
  icon: string
  label: string
  /** Digit that activates the tool together with Ctrl or Cmd. */
  keyboardShortcut: number
  /** Whether the box under the pointer is outlined, has a context menu, and is scrolled by the wheel. */
  findsBoxes?: boolean
  /** Whether inputs can be clicked and edited. */
  usesInputs?: boolean
  /** Whether a click selects a box, and selected boxes show their handles. */
  selectsBoxes?: boolean
  /** Whether boxes can be dragged, which shows a copy on the `InteractCanvas`. */
  dragsBoxes?: boolean
  /** Whether dragging pans the look. */
  pans?: boolean
  manipulate?(rendering: Rendering, surface: ManipulationSurface): Manipulation
}

export const TOOLS = {
  [ToolMode.Select]: {
    icon: 'arrow-pointer',
    label: t('actions.select.simple'),
    keyboardShortcut: 1,
    findsBoxes: true,
    usesInputs: true,
    selectsBoxes: true,
    manipulate: useSelectTool,
  },
  [ToolMode.Interact]: {
    icon: 'hand-pointer',
    label: t('actions.interact.simple'),
    keyboardShortcut: 2,
    findsBoxes: true,
    usesInputs: true,
    dragsBoxes: true,
  },
  [ToolMode.Move]: {
    icon: 'arrows-up-down-left-right',
    label: t('actions.move.simple'),
    keyboardShortcut: 3,
    pans: true,
  },
  [ToolMode.Create]: {
    icon: 'plus',
    label: t('actions.create.simple'),
    keyboardShortcut: 4,
    findsBoxes: true,
    manipulate: useCreateTool,
  },
  [ToolMode.Draw]: {
    icon: 'pen-nib',
    label: t('actions.draw.simple'),
    keyboardShortcut: 5,
    manipulate: useDrawTool,
  },
} satisfies Record<ToolMode, Tool>

/** All tools in the order of their buttons. */
export const LOOK_TOOLS = Object.entries<Tool>(TOOLS)
  .map(([mode, tool]) => ({ ...tool, mode: Number(mode) as ToolMode }))
  .toSorted((one, other) => one.keyboardShortcut - other.keyboardShortcut)
