import '#ui/styles/index.css'
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { useFocusRecovery } from '#ui/kit/base/useFocusRecovery.ts'
import { mount } from '#ui/testing.ts'
import type { SelectInputState, TextInputState } from '../../values/inputState.ts'
import { createInputState } from '../../values/inputState.ts'
import { InputKind } from '../../values/kinds.ts'
import { edit } from '../testing.ts'
import FieldOptions from './FieldOptions.vue'

// Narrow windows show drawers instead of menus.
beforeEach(() => page.viewport(1200, 900))

const field = (label: string) => page.getByRole('textbox', { name: label, exact: true })
const button = (name: string) => page.getByRole('button', { name, exact: true })
async function choose(kind: string) {
  await page.getByRole('combobox', { name: 'Input Kind' }).click()
  await page.getByRole('option', { name: kind, exact: true }).click()
}

test('a new kind of input keeps the placeholder, and the same kind keeps everything', async () => {
  const { node } = await edit(FieldOptions)
  await choose('Text Area')
  await userEvent.fill(field('Placeholder'), 'Say it')
  await userEvent.fill(field('Rows'), '5')
  expect(node.inputState).toMatchObject({ kind: InputKind.TextArea, placeholder: 'Say it', rows: 5 })
  await choose('Text Area')
  expect(node.inputState).toMatchObject({ rows: 5 })
  await choose('Number')
  await expect.element(field('Maximum Value')).toHaveValue('100')
  await userEvent.fill(field('Minimum Value'), '-3')
  expect(node.inputState).toEqual({ ...createInputState(InputKind.Number), placeholder: 'Say it', min: -3 })
  await choose('Toggle')
  expect(node.inputState).toEqual(createInputState(InputKind.Toggle))
})

test('options can be added, edited and deleted, and other changes of the input are kept', async () => {
  const { node, change } = await edit(FieldOptions)
  const options = () => (node.inputState as SelectInputState).options
  await choose('Select')
  await button('Add Option').click()
  await button('Add Option').click()
  await userEvent.keyboard(' Dark ')
  change(() => (node.inputState = { ...(node.inputState as SelectInputState), value: 'x' }))
  await userEvent.keyboard('red ')
  expect(options()).toEqual(['', ' Dark red '])
  await userEvent.click(field('Option 1'))
  expect(options()).toEqual(['', 'Dark red'])
  await userEvent.keyboard('Blue ')
  // At the second click, the other option is already in this place.
  await button('Delete').first().dblClick()
  expect(node.inputState).toMatchObject({ options: ['Dark red'], value: 'x' })
  await expect.element(field('Option 1')).toHaveValue('Dark red')
})

test('after deleting an option by keyboard, the button of the next one has the focus', async () => {
  const { node, change } = await edit(FieldOptions)
  await mount({ setup: () => useFocusRecovery('/'), render: () => null })
  change(
    () => (node.inputState = { ...createInputState(InputKind.Select), options: ['a', 'b', 'c'] } as SelectInputState),
  )
  const second = button('Delete').nth(1)
  await expect.element(second).toBeVisible()
  ;(second.element() as HTMLElement).focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(field('Option 2')).toHaveValue('c')
  await expect.element(second).toHaveFocus()
})

test('a group of options can be edited without changing other options', async () => {
  const { node, change } = await edit(FieldOptions)
  const group = { label: 'Warm', options: ['red', 'brown'] }
  change(() => {
    node.inputState = { ...createInputState(InputKind.Select), options: ['grey', group] } as SelectInputState
  })
  await userEvent.fill(field('Label'), 'Hot')
  await button('Delete').nth(1).click()
  await button('Add Option').first().click()
  expect(node.inputState).toMatchObject({ options: ['grey', { label: 'Hot', options: ['brown', ''] }] })
})

test('shows changes of the input that are made outside of the panel', async () => {
  const { node, change } = await edit(FieldOptions)
  change(() => (node.inputState = { ...createInputState(InputKind.TextInput), placeholder: 'Name' } as TextInputState))
  await expect.element(field('Placeholder')).toHaveValue('Name')
})
