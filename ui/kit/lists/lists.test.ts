import { expect, test } from 'vitest'
import { mount } from '#ui/testing.ts'
import AddPrompt from './AddPrompt.vue'
import GalleryPageList from './GalleryPageList.vue'
import ListContainer from './ListContainer.vue'
import MetaContainer from './MetaContainer.vue'

const text = (el: Element | null) => el?.textContent?.replace(/\s+/g, ' ').trim()

test('shows the plus signs of a prompt as icons', async () => {
  const { root } = await mount(AddPrompt, { prompt: 'Nothing here.\nPress + to begin.' })
  const lines = [...root.querySelectorAll('.add-prompt__line')]
  expect(lines.map(text)).toEqual(['Nothing here.', 'Press to begin.'])
  expect(lines.map(line => line.querySelectorAll('.add-prompt__add[aria-label=Create]').length)).toEqual([0, 1])
})

test('collapses and expands a list', async () => {
  const { find, set } = await mount(
    ListContainer,
    { title: 'Devices', collapsable: true },
    { slots: { default: () => 'Phone' } },
  )
  const toggle = async () => {
    find('button')!.click()
    await set({})
    return text(find('.list-container__content'))
  }
  expect([await toggle(), await toggle()]).toEqual([undefined, 'Phone'])
})

test('separates metadata fields by dividers, and shows only the `meta` slot without fields', async () => {
  const slots = { metaAside: () => 'aside', meta: () => 'more' }
  const { find, root, set } = await mount(
    MetaContainer,
    { metaFields: [{ count: 0, text: 'Roles' }, { text: 'New' }, { count: 2, text: 'Members' }] },
    { slots },
  )
  expect(text(find('.meta-container__meta'))).toBe('0 Roles New 2 Membersasidemore')
  expect(root.querySelectorAll('.section-divider')).toHaveLength(2)
  await set({ metaFields: [] })
  expect(text(find('.meta-container__meta'))).toBe('more')
})

test.each([
  [{}, true],
  [{ hasEntries: true }, false],
  [{ editable: true }, false],
  [{ condense: true }, false],
])('shows that a list is empty unless it has entries, is editable or is condensed: %o', async (props, says) => {
  const { root } = await mount(GalleryPageList, { title: 'Games', ...props })
  expect(root.textContent?.includes('This list is empty.')).toBe(says)
})
