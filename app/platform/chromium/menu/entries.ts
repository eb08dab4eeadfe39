import type { Ask } from '../pageScript.ts'
import type { Edit, edits } from './edits.ts'
import type { Picture } from './pictures.ts'

export interface Entry {
  label: string
  keys?: string
  isOff?: boolean
  choose(): void
}

/** Runs in the page. Returns the menu entries for the clicked element, in groups. */
export function entriesFor(path: EventTarget[], texts: typeof edits, ask: Ask): Entry[][] {
  const pressed = path[0] as HTMLElement
  const groups: Entry[][] = []

  const link = path.find(place => place instanceof HTMLAnchorElement && place.href) as HTMLAnchorElement | undefined
  if (link) groups.push([{ label: 'Copy link address', choose: () => void navigator.clipboard.writeText(link.href) }])

  if (pressed instanceof HTMLImageElement && pressed.naturalWidth) {
    const read = async () => {
      const { content, type, name }: Picture = await ask('picture', pressed.currentSrc, pressed.alt)
      const bytes = Uint8Array.from(atob(content), letter => letter.charCodeAt(0))
      return new File([bytes], name, { type })
    }
    const save = async () => {
      const file = await read()
      const link = document.createElement('a')
      link.href = URL.createObjectURL(file)
      link.download = file.name
      link.click()
      setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
    }
    const copy = async () => {
      // SVG files can't be decoded here. Use the pixels of the element instead.
      const bitmap = await createImageBitmap(await read()).catch(() => createImageBitmap(pressed))
      const canvas = new OffscreenCanvas(bitmap.width, bitmap.height)
      canvas.getContext('2d')!.drawImage(bitmap, 0, 0)
      const picture = await canvas.convertToBlob({ type: 'image/png' })
      await navigator.clipboard.write([new ClipboardItem({ [picture.type]: picture })])
    }
    groups.push([
      { label: 'Save image', choose: save },
      { label: 'Copy image', choose: copy },
    ])
  }

  const isMac = /Mac/.test(navigator.platform)
  const edit = (name: Edit): Entry => {
    const { label, key, shift } = { shift: false, ...texts[name] }
    const keys = isMac ? `${shift ? '⇧' : ''}⌘` : `Ctrl+${shift ? 'Shift+' : ''}`
    // Rich text editors have their own undo history, which the browser doesn't know.
    const isOwn = pressed.isContentEditable && (name === 'undo' || name === 'redo')
    const isOn = isOwn || name === 'paste' || name === 'selectAll' || document.queryCommandEnabled(name)
    return { label, keys: keys + key.toUpperCase(), isOff: !isOn, choose: () => void ask('edit', name) }
  }
  if (pressed.matches(':read-write'))
    groups.push([edit('undo'), edit('redo')], [edit('cut'), edit('copy'), edit('paste')], [edit('selectAll')])
  else if (document.queryCommandEnabled('copy')) groups.push([edit('copy')])
  return groups
}
