import { expect, test, vi } from 'vitest'
import { i18n, type TextKey, t } from './i18n.ts'

const leaves = (texts: object, path = ''): string[] =>
  Object.entries(texts).flatMap(([name, text]) =>
    typeof text === 'string' ? [path + name] : leaves(text, `${path}${name}.`),
  )

test('resolves all links and plurals in every text', () => {
  const warn = vi.spyOn(console, 'warn')
  for (const key of leaves(i18n.global.getLocaleMessage('en-US')) as TextKey[])
    expect(t(key, {}, 1), key).not.toMatch(/@[:.]|\|/)
  expect(warn).not.toHaveBeenCalled()
})

test.each([
  [t('time.ago.asAgo', { timeString: t('time.ago.minutes', { time: 5 }, 5) }), '5 minutes ago'],
  [t('time.ago.asAgo', { timeString: t('time.ago.minutes', { time: 1 }, 1) }), '1 minute ago'],
  [t('time.ago.asAgo', { timeString: t('time.ago.seconds') }), '< 1 minute ago'],
  [t('terms.result.quantifiedWithCount', { count: 0 }, 0), '0 Results'],
  [t('terms.experienceList.quantified', 2), 'Experience Lists'],
  [t('terms.data.quantified', 2), 'Data'],
  [t('terms.favorite'), 'Favorites'],
  [t('actions.create.item', { item: t('terms.role.single') }), 'Create Role'],
  [t('prompts.permissions.canNotCreate.heading'), 'Permission Needed'],
  [t('routes.locations.kitData'), 'Data'],
  [t('modules.creator.rules.steps.parameters.value.description'), 'A fixed piece of data.'],
  [t('modules.creator.other.fielded.description'), 'Has fields, of which Some, One, or All can be set'],
  [t('search.prompts.noResultsBodyWithQuery', { query: 'ann' }), 'No results were found for "ann".'],
  [t('modules.reporting.submission.failed.paragraph'), ''],
])('%s', (text, expected) => expect(text).toBe(expected))
