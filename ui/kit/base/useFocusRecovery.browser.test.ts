import '#ui/styles/index.css'
import { h, ref } from 'vue'
import { expect, test } from 'vitest'
import { page as window, userEvent } from 'vitest/browser'
import { mount } from '#ui/testing.ts'
import DDMenu from '../menus/DDMenu.vue'
import OverlayLayer from '../overlay/OverlayLayer.vue'
import ScrollableModal from '../overlay/ScrollableModal.vue'
import { openConfirmDelete } from '../prompts/openConfirmDelete.ts'
import { useAppLayoutStore } from './appLayout.ts'
import { useFocusRecovery } from './useFocusRecovery.ts'

const path = ref('/')
const names = ref<string[]>([])
const isBusy = ref(false)
const isWriting = ref(false)
const remove = (name: string) => (names.value = names.value.filter(each => each !== name))
const ask = (name: string) =>
  openConfirmDelete('Delete', 'Sure?', close => {
    remove(name)
    close()
  })

/** Renders a row with a link, a delete button, and a menu whose option asks for confirmation. */
const Row = (name: string) =>
  h('li', { key: name }, [
    h('a', { href: '#' }, name),
    h('button', { id: `delete-${name}`, onClick: () => remove(name) }, 'Delete'),
    h(
      DDMenu,
      { config: { options: [{ label: 'Ask', onSelect: () => ask(name) }] } },
      { trigger: () => h('button', { id: `menu-${name}` }, 'More') },
    ),
  ])
const Content = () => [
  h('ul', names.value.map(Row)),
  h('p', { style: 'padding: 2rem' }, 'A list'),
  isWriting.value && h('input', { id: 'note', onBlur: () => (isWriting.value = false) }),
  h('button', { id: 'save', disabled: isBusy.value }, 'Save'),
]
const Dialog = { render: () => h(ScrollableModal, { title: 'People' }, Content) }

async function open({ inDialog = false } = {}) {
  await window.viewport(1280, 800)
  names.value = ['Ada', 'Ben', 'Cleo']
  const page = await mount({
    setup: () => useFocusRecovery(path),
    render: () => [h('main', inDialog ? [] : Content()), h(OverlayLayer)],
  })
  if (inDialog) {
    useAppLayoutStore().setOverlay(Dialog)
    await expect.poll(() => document.activeElement?.closest('.overlay')).toBeTruthy()
  }
  return { ...page, focus: (id: string) => page.find(`#${id}`)!.focus() }
}
const focused = () => expect.poll(() => document.activeElement?.id)

const PLACES = [{ inDialog: false }, { inDialog: true }]

test.each(PLACES)('focuses the same control of the next row after a row is deleted: %o', async place => {
  const { focus } = await open(place)
  focus('delete-Ben')
  // A held key deletes a single row.
  await userEvent.keyboard('{Enter>8/}')
  await focused().toBe('delete-Cleo')
  // A renamed row is rendered as a new element, which gets the focus.
  names.value = ['Ada', 'Cleopatra', 'Dan']
  await focused().toBe('delete-Cleopatra')
  await userEvent.keyboard('{Enter}')
  await focused().toBe('delete-Dan')
  await userEvent.keyboard('{Enter}')
  await focused().toBe('delete-Ada')
  await userEvent.keyboard('{Enter}')
  await focused().toBe('save')
})

test.each(PLACES)('restores the focus after a menu and its confirmation dialog close: %o', async place => {
  const { focus } = await open(place)
  focus('menu-Ben')
  for (const answer of ['{Escape}', '{Enter}']) {
    await userEvent.keyboard('{Enter}')
    await expect.poll(() => document.activeElement?.role).toBe('menuitem')
    // A held key doesn't confirm the dialog that it has opened.
    await userEvent.keyboard('{Enter>40/}')
    await expect.poll(() => document.activeElement?.getAttribute('aria-label')).toBe('Cancel')
    document.querySelector<HTMLElement>('.multi-prompt-option')!.focus()
    await userEvent.keyboard(answer)
    await focused().toBe(answer === '{Enter}' ? 'menu-Cleo' : 'menu-Ben')
  }
})

test('returns the focus to a button that is enabled again', async () => {
  const { focus } = await open()
  focus('save')
  isBusy.value = true
  await new Promise(resolve => setTimeout(resolve, 100))
  isBusy.value = false
  await focused().toBe('save')
})

test('does not restore the focus after a click outside all controls, a blur or a navigation', async () => {
  const { find, focus } = await open()
  const stays = async () => {
    remove('Ada')
    await new Promise(resolve => setTimeout(resolve, 100))
    expect(document.activeElement).toBe(document.body)
  }
  focus('delete-Ada')
  await userEvent.click(find('p')!)
  await stays()
  isWriting.value = true
  await expect.poll(() => find('#note')).toBeTruthy()
  focus('note')
  find('#note')!.blur()
  await expect.poll(() => find('#note')).toBeNull()
  await stays()
  names.value = ['Ada', 'Ben']
  await expect.poll(() => find('#delete-Ada')).toBeTruthy()
  focus('delete-Ada')
  path.value = '/elsewhere'
  await stays()
})
