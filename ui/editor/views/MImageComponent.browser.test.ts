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

/** Opens an editor and adds a picture. The test ends its upload with `endUpload`. */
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

test('shows a chosen picture at once, and uploads it only once despite undo and redo', async () => {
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

test('shows a picture that is wider than the text without cropping it or its delete button', async () => {
  const { find, pictures, root } = await addPicture()
  root.style.width = '300px'
  const shape = () => pictures()[0]!.clientWidth / pictures()[0]!.clientHeight
  await expect.poll(shape).toBe(2)
  root.style.width = '50px'
  const heightOf = (name: string) => find(name)!.getBoundingClientRect().height
  expect(heightOf('.m-image-component')).toBeGreaterThanOrEqual(heightOf('.m-image-component__clear'))
})

test('uploads a picture only once when it is cut and pasted during its upload', async () => {
  const { editor, endUpload, handle, uploadAsset } = await addPicture()
  editor.commands.selectAll()
  const { dom } = editor.view.serializeForClipboard(editor.state.selection.content())
  editor.commands.clearContent()
  editor.view.pasteHTML(dom.innerHTML)
  endUpload()
  await expect.poll(() => JSON.stringify(handle.save())).toContain(UUID)
  expect(uploadAsset).toHaveBeenCalledOnce()
})

test('removes a picture and shows an error when its upload fails', async () => {
  const { handle, endUpload, pictures } = await addPicture()
  endUpload(new Error('The line is dead.'))
  await expect.poll(() => pictures().length).toBe(0)
  expect(useAlertStore().alerts.map(({ title }) => title)).toEqual(['Upload Error'])
  expect(handle.waitingOnUploads).toBe(false)
})

test('stops waiting for an upload when its picture is undone, until redo restores it', async () => {
  const { editor, handle } = await addPicture()
  editor.commands.undo()
  await expect.poll(() => handle.waitingOnUploads).toBe(false)
  editor.commands.redo()
  await expect.poll(() => handle.waitingOnUploads).toBe(true)
})

test('keeps a picture that replaced one whose upload fails', async () => {
  const { editor, endUpload, handle } = await addPicture()
  editor.commands.setContent(json.createImage({ uuid: UUID }))
  endUpload(new Error('The line is dead.'))
  await expect.poll(() => handle.waitingOnUploads).toBe(false)
  expect(JSON.stringify(handle.save())).toContain(UUID)
})

test('lets the user enlarge but not delete an uploaded picture in a read-only text', async () => {
  const { find } = await mount(MImageComponent, { node: { attrs: { uuid: UUID } } })
  expect(find('.m-image-component__clear')).toBeNull()
  find('.m-image-component__image')!.click()
  await expect.poll(() => useAppLayoutStore().getOverlays()).toHaveLength(1)
  expect(useAppLayoutStore().getOverlays()[0]!.props).toEqual({ assets: [new P.Common.Uuid(UUID)] })
})

test.each(['http://example.com/a.gif', 'javascript:alert(1)', 'nowhere'])(
  'loads no picture from %s',
  async customSource => {
    const { el } = await mount(MImageComponent, { node: { attrs: { customSource } } })
    expect(el.querySelector('img')).toBeNull()
    expect(el.textContent).toContain('This image was not able to be loaded.')
  },
)

test('deletes one picture on a double click, and not the next one, which moves to its place', async () => {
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
