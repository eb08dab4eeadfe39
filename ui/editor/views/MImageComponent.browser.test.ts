import { expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { useAlertStore } from '#client/stores/alert.ts'
import { useAssetStore } from '#client/stores/asset.ts'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import { mount } from '#ui/testing.ts'
import { JSONContentBuilder as json } from '../model/jsonContentBuilder.ts'
import { openForTyping } from '../testing.ts'
import MImageComponent from './MImageComponent.vue'

const UUID = '0d7c1f6e-2f3b-4a51-9c53-d1f2a7a1b0aa'

async function drawPicture() {
  const canvas = document.createElement('canvas')
  canvas.getContext('2d')!.fillRect(0, 0, 40, 40)
  const blob = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve))
  return new File([blob!], 'square.png', { type: 'image/png' })
}

/** An editor into which a picture was just put; the test says what becomes of the upload. */
async function addPicture() {
  const page = await openForTyping()
  let endUpload!: (failure?: Error) => void
  const ended = new Promise<Error | undefined>(resolve => (endUpload = resolve))
  const uploadAsset = vi.fn(async () => {
    const failure = await ended
    if (failure) throw failure
    return { uuid: { value: UUID } } as never
  })
  useAssetStore().uploadAsset = uploadAsset
  page.editor.commands.uploadImage(await drawPicture())
  const pictures = () => [...page.root.querySelectorAll<HTMLImageElement>('.m-image-component__image')]
  await expect.poll(() => pictures()[0]?.src).toMatch(/^data:image\/png/)
  return { ...page, endUpload, uploadAsset, pictures }
}

test('a chosen picture is shown at once, and uploaded a single time whatever is undone', async () => {
  const { editor, find, handle, endUpload, pictures, uploadAsset } = await addPicture()
  expect(find('.m-image-component__spinner')?.textContent).toContain('Uploading')
  expect(handle.waitingOnUploads).toBe(true)

  endUpload()
  await expect.poll(() => handle.waitingOnUploads).toBe(false)
  editor.commands.undo()
  expect(pictures()).toHaveLength(0)
  editor.commands.redo()
  await expect.poll(() => JSON.stringify(handle.save())).toContain(UUID)
  expect(uploadAsset).toHaveBeenCalledOnce()
})

test('a picture that is wider than the text is shown from edge to edge, with the whole button that deletes it', async () => {
  const { find, pictures, root } = await addPicture()
  root.style.width = '300px'
  const shape = () => pictures()[0]!.clientWidth / pictures()[0]!.clientHeight
  await expect.poll(shape).toBe(2)
  root.style.width = '50px'
  const heightOf = (name: string) => find(name)!.getBoundingClientRect().height
  expect(heightOf('.m-image-component')).toBeGreaterThanOrEqual(heightOf('.m-image-component__clear'))
})

test('a picture that is cut while it is uploaded can be pasted, and still goes up a single time', async () => {
  const { editor, endUpload, handle, uploadAsset } = await addPicture()
  editor.commands.selectAll()
  const { dom } = editor.view.serializeForClipboard(editor.state.selection.content())
  editor.commands.clearContent()
  editor.view.pasteHTML(dom.innerHTML)
  endUpload()
  await expect.poll(() => JSON.stringify(handle.save())).toContain(UUID)
  expect(uploadAsset).toHaveBeenCalledOnce()
})

test('a picture that did not arrive is removed, and the user hears of it', async () => {
  const { handle, endUpload, pictures } = await addPicture()
  endUpload(new Error('The line is dead.'))
  await expect.poll(() => pictures().length).toBe(0)
  expect(useAlertStore().alerts.map(({ title }) => title)).toEqual(['Upload Error'])
  expect(handle.waitingOnUploads).toBe(false)
})

test('nobody waits for a picture on its way up that is taken back, until it is there again', async () => {
  const { editor, handle } = await addPicture()
  editor.commands.undo()
  await expect.poll(() => handle.waitingOnUploads).toBe(false)
  editor.commands.redo()
  await expect.poll(() => handle.waitingOnUploads).toBe(true)
})

test('a picture that took the place of one that did not arrive stays', async () => {
  const { editor, endUpload, handle } = await addPicture()
  editor.commands.setContent(json.createImage({ uuid: UUID }))
  endUpload(new Error('The line is dead.'))
  await expect.poll(() => handle.waitingOnUploads).toBe(false)
  expect(JSON.stringify(handle.save())).toContain(UUID)
})

test('a stored picture can be enlarged but not deleted where a text is only read', async () => {
  const { find } = await mount(MImageComponent, { node: { attrs: { uuid: UUID } } })
  expect(find('.m-image-component__clear')).toBeNull()
  find('.m-image-component__image')!.click()
  await expect.poll(() => useAppLayoutStore().getOverlays()).toHaveLength(1)
  expect(useAppLayoutStore().getOverlays()[0]!.props).toEqual({ assets: [new P.Common.Uuid(UUID)] })
})

test.each(['http://example.com/a.gif', 'javascript:alert(1)', 'nowhere'])(
  'nothing is loaded from %s',
  async customSource => {
    const { el } = await mount(MImageComponent, { node: { attrs: { customSource } } })
    expect(el.querySelector('img')).toBeNull()
    expect(el.textContent).toContain('This image was not able to be loaded.')
  },
)

test('a double click deletes one picture, not the next one, which has taken its place', async () => {
  const { editor, root } = await openForTyping()
  const picture = json.createImage({ uuid: UUID })
  editor.commands.setContent([picture, picture])
  const deleting = () => root.querySelectorAll('.m-image-component__clear')
  await expect.poll(() => deleting().length).toBe(2)
  for (const detail of [1, 2]) {
    deleting()[0]!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }))
    await expect.poll(() => deleting().length).toBe(1)
  }
})
