/**
 * Text actions of the context menu with their keyboard shortcuts. The keys are the names of the browser's editing
 * commands.
 */
export const edits = {
  undo: { label: 'Undo', key: 'z' },
  redo: { label: 'Redo', key: 'z', shift: true },
  cut: { label: 'Cut', key: 'x' },
  copy: { label: 'Copy', key: 'c' },
  paste: { label: 'Paste', key: 'v' },
  selectAll: { label: 'Select all', key: 'a' },
} satisfies Record<string, { label: string; key: string; shift?: boolean }>

export type Edit = keyof typeof edits
