import { expect, test } from 'vitest'
import { useAlertStore } from '#client/stores/alert.ts'
import { mount } from '../testing.ts'
import { useDroppedFiles } from './useDroppedFiles.ts'

test('handles dropped files unless a component has handled them already', async () => {
  const { root } = await mount({
    setup() {
      useDroppedFiles()
      return () => null
    },
  })
  const { alerts } = useAlertStore()
  /** Returns whether the default action was prevented, and the number of alerts so far. */
  function drop(what: File | string, isTaken = false) {
    const dataTransfer = new DataTransfer()
    if (typeof what === 'string') dataTransfer.items.add(what, 'text/plain')
    else dataTransfer.items.add(what)
    const event = new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true })
    root.addEventListener('drop', each => isTaken && each.preventDefault(), { once: true })
    root.dispatchEvent(event)
    return [event.defaultPrevented, alerts.length]
  }
  const file = new File(['x'], 'a.pdf', { type: 'application/pdf' })
  expect(drop('some text')).toEqual([false, 0])
  expect(drop(file, true)).toEqual([true, 0])
  expect(drop(file)).toEqual([true, 1])
  expect(drop(new File(['x'], 'a.png', { type: 'image/png' }))).toEqual([true, 2])
  expect(alerts[0]!.body).toBe("Pictures can't be added here")
})
