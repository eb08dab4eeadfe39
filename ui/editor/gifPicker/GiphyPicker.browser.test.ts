import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { h, useTemplateRef } from 'vue'
import * as P from '#protocol'
import { useAlertStore } from '#client/stores/alert.ts'
import { mount } from '#ui/testing.ts'
import GiphyPicker from './GiphyPicker.vue'

const answer = vi.hoisted(() => vi.fn<(search: string) => Promise<string[]>>())
vi.mock(import('#protocol'), async load => ({
  ...(await load()),
  async AggregateSearchGiphy({ search }) {
    const slugs = await answer(search!.value)
    return new P.Aggregate.SearchGiphyOutput({
      ids: new P.Aggregate.GiphyIds(slugs.map(slug => new P.Aggregate.GiphyId(slug))),
    })
  },
}))

async function openPicker() {
  const select = vi.fn()
  let picker!: Readonly<{ value: { open(): void } | null }>
  const Parent = {
    setup() {
      picker = useTemplateRef<{ open(): void }>('picker')
      return () => h(GiphyPicker, { ref: 'picker', onSelect: select })
    },
  }
  const page = await mount(Parent)
  const open = async () => {
    picker.value!.open()
    await expect.poll(() => document.activeElement?.className).toContain('search-bar__field')
  }
  await open()
  const gifs = () => [...page.root.querySelectorAll<HTMLButtonElement>('.giphy-image')]
  const body = () => page.find('.giphy-picker__results')?.textContent
  return { ...page, open, select, gifs, body }
}

test('shows the results, and emits the address of a clicked GIF and ends the search', async () => {
  answer.mockResolvedValue(['a', 'b', 'c'])
  const { open, select, gifs, body, find } = await openPicker()
  expect(body()).toContain('Search Gifs')
  await userEvent.keyboard('cat')
  await expect.poll(() => gifs().length).toBe(3)
  gifs()[1]!.click()
  expect(select).toHaveBeenCalledWith(expect.stringMatching(/\/media\/b\/200w\.webp$/))
  await expect.poll(() => find('.giphy-picker')).toBeNull()
  await open()
  await expect.poll(body).toContain('Search Gifs')
})

test('ignores a slow response to an older search, and keeps the results when a search fails', async () => {
  let answerSlowly!: (slugs: string[]) => void
  const slow = new Promise<string[]>(resolve => (answerSlowly = resolve))
  answer.mockImplementation(async text => (text === 'c' ? slow : [text]))
  const { gifs, body } = await openPicker()
  await userEvent.keyboard('c')
  await vi.waitFor(() => expect(answer).toHaveBeenCalledWith('c'))
  await userEvent.keyboard('at')
  await expect.poll(() => gifs()[0]?.ariaLabel).toBe('Gif cat')
  answerSlowly(['old'])
  await slow

  answer.mockRejectedValue(new Error('No answer'))
  await userEvent.keyboard('s')
  await expect.poll(() => useAlertStore().alerts.length).toBe(1)
  await expect.poll(() => gifs()[0]?.ariaLabel).toBe('Gif cat')
  await userEvent.keyboard('{Backspace>4/}')
  await expect.poll(body).toContain('Search Gifs')
})
