import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import * as P from '#protocol'
import { MinimumAge, PlayerCountInfo } from '#client/model/values/experience.ts'
import { EntityVisibility } from '#client/model/values/visibility.ts'
import { mount } from '#ui/testing.ts'
import type { Statistic } from './profileHandler.ts'
import ProfilePageStatistic from './ProfilePageStatistic.vue'

test.each<[Statistic, string]>([
  [{ type: 'text', value: 'Oak Street' }, 'Oak Street'],
  [{ type: 'price', value: 12 }, '12'],
  [{ type: 'price', value: 0 }, 'Free'],
  [{ type: 'ageRange', value: new MinimumAge({}) }, 'Any'],
  [{ type: 'playerCount', value: new PlayerCountInfo({}) }, '-'],
  [{ type: 'visibility', value: new EntityVisibility() }, 'Private'],
])('%o shows %s and can be edited in place', async (statistic, text) => {
  const onEdit = vi.fn()
  const { find, root, set } = await mount(ProfilePageStatistic, {
    statistic: { ...statistic, label: 'Fact', editable: true, onEdit },
  })
  const value = find('.profile-page-statistic__value')!
  expect([value.textContent, Boolean(value.querySelector('svg'))]).toEqual([text, text === '12'])
  find('.profile-page-statistic')!.click()
  await nextTick()
  expect(find('.profile-page-statistic__value')).toBeTruthy()

  await set({ editMode: true })
  find('.profile-page-statistic')!.click()
  await nextTick()
  expect(root.querySelector('input, [role=combobox], [role=group]')).toBeTruthy()
  find('.profile-page-statistic__label')!.click()
  await nextTick()
  expect(find('.profile-page-statistic__value')!.textContent).toBe(text)
})

test('keeps a text that could not be saved because of a connection loss, and sends it again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const onEdit = vi.fn().mockRejectedValueOnce(P.CONNECTION_CLOSED)
  const statistic = { type: 'text', value: 'Oak Street', label: 'Place', editable: true, onEdit }
  const { find } = await mount(ProfilePageStatistic, { statistic, editMode: true })
  find('.profile-page-statistic')!.click()
  await nextTick()
  const field = find<HTMLInputElement>('input')!
  field.focus()
  field.value = 'Elm Street'
  field.dispatchEvent(new Event('input'))
  field.dispatchEvent(new Event('change'))
  field.blur()
  await vi.waitFor(() => expect(field.getAttribute('aria-invalid')).toBe('true'))
  expect(field.value).toBe('Elm Street')
  field.focus()
  field.blur()
  await vi.waitFor(() => expect(onEdit.mock.calls).toEqual([['Elm Street'], ['Elm Street']]))
})
