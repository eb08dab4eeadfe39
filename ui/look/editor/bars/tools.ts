import { t } from '#ui/kit/i18n/i18n.ts'
import { ToolMode } from '../../values/kinds.ts'

/** In the order of their buttons. The digit chooses one with Ctrl or Cmd. */
export const LOOK_TOOLS = [
  { mode: ToolMode.Select, icon: 'arrow-pointer', label: t('actions.select.simple'), keyboardShortcut: 1 },
  { mode: ToolMode.Interact, icon: 'hand-pointer', label: t('actions.interact.simple'), keyboardShortcut: 2 },
  { mode: ToolMode.Move, icon: 'arrows-up-down-left-right', label: t('actions.move.simple'), keyboardShortcut: 3 },
  { mode: ToolMode.Create, icon: 'plus', label: t('actions.create.simple'), keyboardShortcut: 4 },
  { mode: ToolMode.Draw, icon: 'pen-nib', label: t('actions.draw.simple'), keyboardShortcut: 5 },
]
