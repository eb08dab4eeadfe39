import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import * as P from '#protocol'
import { AccountProfile } from '#client/model/account/profile.ts'
import { mount } from '#ui/testing.ts'
import * as entries from './entries.ts'
import EntitySingleSearch from './EntitySingleSearch.vue'

const { EntitySearchType } = entries
const profileEntry = (id: number, name: string): entries.EntitySearchEntry => {
  const value = new AccountProfile(id, new P.Account.Profile({ name: new P.Common.Name(name) }))
  return { icon: 'user', key: String(id), label: name, value }
}
const people = ['Joanna', 'Bob', 'ANNE'].map((name, at) => profileEntry(at + 1, name))
const loadEntries = vi.spyOn(entries, 'loadEntries')
beforeEach(() => void loadEntries.mockReset().mockImplementation(async () => [...people]))

const settled = async () => {
  await new Promise(resolve => setTimeout(resolve))
  await nextTick()
}
async function search(props: Record<string, unknown> = {}) {
  const chosen = vi.fn()
  const page = await mount(EntitySingleSearch, { 'onUpdate:model-value': chosen, modelValue: null, ...props })
  await settled()
  const labels = (area: string) =>
    [...page.root.querySelectorAll(`.entity-search-${area} .entity-search-result__label`)].map(el => el.textContent)
  return {
    ...page,
    chosen,
    results: () => labels('results'),
    selection: () => labels('selection'),
    text: () => page.find('.entity-search-results')!.textContent!,
    press: (selector: string) => page.find(selector)!.click(),
    async type(query: string) {
      const field = page.find<HTMLInputElement>('.entity-search-query-field input')!
      field.value = query
      field.dispatchEvent(new Event('input'))
      await nextTick()
    },
  }
}
const onlyAccounts = { allowedSearchTypes: [EntitySearchType.Accounts] }

test('shows no buttons for a single type, filters by the query, and reports an empty result', async () => {
  const { find, results, text, type } = await search(onlyAccounts)
  expect(find('.entity-search-categories')).toBeNull()
  expect(results()).toEqual(['ANNE', 'Bob', 'Joanna'])
  await type('ann')
  expect(results()).toEqual(['ANNE', 'Joanna'])
  await type('zoe')
  expect(text()).toContain('No results were found for "zoe".')
})

test('marks the selected entity, moves it out of filtered results, and can deselect it', async () => {
  const { chosen, press, results, selection, set, text, type } = await search(onlyAccounts)
  press('.entity-search-results button')
  expect(chosen).toHaveBeenLastCalledWith(people[2]!.value)
  await set({ modelValue: people[2]!.value })
  expect([results(), selection()]).toEqual([['ANNE', 'Bob', 'Joanna'], ['ANNE']])
  press('.entity-search-results [data-state=active] button')
  expect(chosen).toHaveBeenCalledTimes(1)

  await set({ filter: ({ label }: entries.EntitySearchEntry) => label !== 'Bob' })
  expect([results(), selection()]).toEqual([['Joanna'], ['ANNE']])
  await type('anne')
  expect([results(), text()]).toEqual([[], ''])
  await type('bob')
  expect(text()).toContain('No results were found for "bob".')
  press('.entity-search-selection [aria-label=Delete]')
  expect(chosen).toHaveBeenLastCalledWith(null)
})

test('a double click selects only the entity of its first click', async () => {
  const { chosen, root, set } = await search({ ...onlyAccounts, filter: () => true })
  const click = (place: number, detail: number) =>
    root
      .querySelectorAll('.entity-search-results button')
      [place]!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }))
  click(1, 1)
  await set({ modelValue: people[1]!.value })
  click(0, 2)
  expect(chosen.mock.calls).toEqual([[people[1]!.value]])
})

test('Enter in the search does not submit the surrounding form', async () => {
  const { find } = await search(onlyAccounts)
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
  find('.entity-search-query-field input')!.dispatchEvent(enter)
  expect(enter.defaultPrevented).toBe(true)
})

test('selects nothing in view mode', async () => {
  const { chosen, find, press } = await search({ ...onlyAccounts, interactionMode: 'view' })
  press('.entity-search-results .entity-search-result__entity')
  expect(chosen).not.toHaveBeenCalled()
  expect(find('.entity-search-results [data-clickable]')).toBeNull()
})

test('ignores the result of an outdated request', async () => {
  let finish!: (found: entries.EntitySearchEntry[]) => void
  loadEntries.mockImplementation(type =>
    type === EntitySearchType.Accounts ? new Promise(resolve => (finish = resolve)) : Promise.resolve([]),
  )
  const { press, text } = await search()
  press('.entity-search-categories button:last-child')
  await settled()
  finish(people)
  await settled()
  expect(text()).toContain('No results were found.')
})

test('does not report an empty result after an error', async () => {
  loadEntries.mockRejectedValue(new Error('lost'))
  const { text } = await search(onlyAccounts)
  expect(text()).not.toContain('No results')
})
