import { t } from '#ui/kit/i18n/i18n.ts'
import type { Hit } from '../scene/hitTest.ts'
import { ToolMode } from '../values/kinds.ts'
import type { Rendering } from './context.ts'
import { useCreateTool } from './createTool.ts'
import { useDrawTool } from './draw/drawTool.ts'
import { useSelectTool } from './selectTool.ts'

/** What a tool does on the `ManipulationCanvas`. True keeps an event from the canvas below. */
export interface Manipulation {
  click?(event: PointerEvent): boolean
  press?(event: PointerEvent): boolean
  move?(event: PointerEvent): boolean
  /** Called whichever tool is chosen, as is `leave`. */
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
  /** The digit chooses the tool with Ctrl or Cmd. */
  keyboardShortcut: number
  /** The box under the pointer is outlined, has a menu, and is scrolled by the wheel. */
  findsBoxes?: boolean
  /** Inputs can be clicked and written in. */
  usesInputs?: boolean
  /** A click selects a box, and those that are selected have their marks. */
  selectsBoxes?: boolean
  /** A copy of the box goes with the pointer, on the `InteractCanvas`. */
  dragsBoxes?: boolean
  /** The look goes with the pointer. */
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

/** In the order of their buttons. */
export const LOOK_TOOLS = Object.entries<Tool>(TOOLS)
  .map(([mode, tool]) => ({ ...tool, mode: Number(mode) as ToolMode }))
  .toSorted((one, other) => one.keyboardShortcut - other.keyboardShortcut)
