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
import { useFocusKeeping } from './useFocusKeeping.ts'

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

/** With a link, a button that deletes at once, and a menu that asks first. */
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
    setup: () => useFocusKeeping(path),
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

test.each(PLACES)('after a row was deleted, the same control of the next one has the focus: %o', async place => {
  const { focus } = await open(place)
  focus('delete-Ben')
  // Held down, it deletes no more than one.
  await userEvent.keyboard('{Enter>8/}')
  await focused().toBe('delete-Cleo')
  // One that only has another name by now has the focus, too.
  names.value = ['Ada', 'Cleopatra', 'Dan']
  await focused().toBe('delete-Cleopatra')
  await userEvent.keyboard('{Enter}')
  await focused().toBe('delete-Dan')
  await userEvent.keyboard('{Enter}')
  await focused().toBe('delete-Ada')
  await userEvent.keyboard('{Enter}')
  await focused().toBe('save')
})

test.each(PLACES)('also when a menu and a question lay between: %o', async place => {
  const { focus } = await open(place)
  focus('menu-Ben')
  for (const answer of ['{Escape}', '{Enter}']) {
    await userEvent.keyboard('{Enter}')
    await expect.poll(() => document.activeElement?.role).toBe('menuitem')
    // Held down, it doesn't answer what it has opened.
    await userEvent.keyboard('{Enter>40/}')
    await expect.poll(() => document.activeElement?.getAttribute('aria-label')).toBe('Cancel')
    document.querySelector<HTMLElement>('.multi-prompt-option')!.focus()
    await userEvent.keyboard(answer)
    await focused().toBe(answer === '{Enter}' ? 'menu-Cleo' : 'menu-Ben')
  }
})

test('a button that was busy gets it back', async () => {
  const { focus } = await open()
  focus('save')
  isBusy.value = true
  await new Promise(resolve => setTimeout(resolve, 100))
  isBusy.value = false
  await focused().toBe('save')
})

test('who pressed beside everything, or went to another page, is left alone', async () => {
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
