import { createPinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import * as P from '#protocol'
import { useModerationStore } from '#client/stores/moderation.ts'
import { UserFacingError } from '#client/util/errors.ts'
import { mount } from '#ui/testing.ts'
import ReportingController from './ReportingController.vue'

const entity = P.Moderation.Entity.AccountId(new P.Id.AccountId(7))
const location = P.Moderation.Location.AccountId(new P.Id.AccountId(7))

async function dialog(report: () => Promise<void> = async () => {}) {
  const pinia = createPinia()
  const sent = vi.spyOn(useModerationStore(pinia), 'report').mockImplementation(report)
  await mount(ReportingController, { entity, location }, { pinia })
  const find = <E extends HTMLElement>(selector: string) => document.querySelector<E>(selector)!
  return {
    sent,
    find,
    async choose(label: string) {
      const reasons = [...document.querySelectorAll<HTMLElement>('.report-reason__reason')]
      reasons.find(el => el.textContent!.startsWith(label))!.click()
      await nextTick()
    },
    async comment(text: string) {
      const field = find<HTMLTextAreaElement>('.report-details textarea')
      field.value = text
      field.dispatchEvent(new Event('input'))
      await nextTick()
    },
    submit: () => find<HTMLButtonElement>('.report-details [title=Submit]'),
  }
}

test('requires a comment for "Other", and sends it unchanged', async () => {
  const { choose, comment, find, sent, submit } = await dialog()
  await choose('Other')
  await comment('  ')
  expect(submit().disabled).toBe(true)
  await comment(' rude ')
  submit().click()
  await vi.waitFor(() => expect(find('.report-submission').textContent).toContain('Report Submitted'))
  expect(sent.mock.lastCall).toEqual([entity, location, P.Moderation.Reason.Other(), ' rude '])
  expect(find('.report-submission').querySelectorAll('p')).toHaveLength(3)
})

test('sends any other reason without a comment, and shows an error', async () => {
  const { choose, comment, find, sent, submit } = await dialog(async () => {
    throw new UserFacingError('Not now')
  })
  await choose('Spam')
  await comment('  ')
  submit().click()
  await vi.waitFor(() => expect(find('.report-submission').textContent).toContain('Submission Failed'))
  expect(sent.mock.lastCall).toEqual([entity, location, P.Moderation.Reason.Spam(), undefined])
  expect(find('.reporting-controller__main').textContent).toContain('Not now')
})
