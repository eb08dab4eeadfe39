/** The text actions of the menu, named as the engine names its editing commands, each with the keys that do the same. */
export const edits = {
  undo: { label: 'Undo', key: 'z' },
  redo: { label: 'Redo', key: 'z', shift: true },
  cut: { label: 'Cut', key: 'x' },
  copy: { label: 'Copy', key: 'c' },
  paste: { label: 'Paste', key: 'v' },
  selectAll: { label: 'Select all', key: 'a' },
} satisfies Record<string, { label: string; key: string; shift?: boolean }>

export type Edit = keyof typeof edits
