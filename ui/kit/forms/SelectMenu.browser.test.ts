import '#ui/styles/index.css'
import { defineComponent, h, nextTick, ref } from 'vue'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { mount } from '#ui/testing.ts'
import SelectMenu from './SelectMenu.vue'

test('selects an option of a section by keyboard, and shows it', async () => {
  const value = ref<{ id: number } | null>(null)
  const menu = ref<{ focus(): void } | null>(null)
  const seen: unknown[] = []
  const option = (label: string, id: number) => ({ label, value: { id } })
  const { find } = await mount(
    defineComponent(
      () => () =>
        h(
          SelectMenu,
          {
            ref: menu,
            config: { options: [option('Pear', 1), { label: 'Citrus', options: [option('Lemon', 2)] }] },
            equalsFn: (a, b) => a?.id === b?.id,
            placeholder: 'Choose a fruit',
            modelValue: value.value,
            'onUpdate:modelValue': (to: { id: number }) => (value.value = to),
          },
          { valueIcon: ({ option: shown }: { option: unknown }) => void seen.push(shown) },
        ),
    ),
  )
  const trigger = find('.select-menu__trigger')!
  expect(trigger.textContent).toBe('Choose a fruit')
  menu.value!.focus()
  await expect.poll(() => document.activeElement?.textContent).toContain('Pear')
  await userEvent.keyboard('l')
  await expect.poll(() => document.activeElement?.textContent).toContain('Lemon')
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => trigger.textContent).toBe('Lemon')
  expect(value.value).toEqual({ id: 2 })
  expect(seen.at(-1)).toBeNull()
  await expect.poll(() => document.activeElement).toBe(trigger)
})

test('a menu without options stays closed', async () => {
  const menu = ref<{ focus(): void } | null>(null)
  const config = { options: [{ label: 'Citrus', options: [] }] }
  const { find } = await mount({ render: () => h(SelectMenu, { ref: menu, config, modelValue: null }) })
  menu.value!.focus()
  await nextTick()
  const trigger = find<HTMLButtonElement>('.select-menu__trigger')!
  expect([trigger.disabled, trigger.dataset.state]).toEqual([true, 'closed'])
})
