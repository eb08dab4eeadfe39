import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { useAccountStore } from '#client/stores/account.ts'
import { DisplayElementBuilder as build } from '../convert/displayElementBuilder.ts'
import { announcementText } from './announcementText.ts'

const { createBlock: line, createText: text } = build
test.each([
  ['filled lines', [line([text('One')]), line([]), line([build.createBold([text('T')]), text('wo')])], 'One\nTwo'],
  ['list items', [build.createUnorderedList([line([text('Milk')]), line([text('Honey')])])], 'Milk\nHoney'],
  ['no spoilers', [line([text('It was '), build.createSpoiler([text('the butler')])])], 'It was Spoiler'],
  ['mentioned names', [line([build.createMention(7), text(' and all')])], 'Ada and all'],
])('reads %s', (_, blocks, announced) => {
  setActivePinia(createPinia())
  useAccountStore().setProfile(7, new P.Account.Profile({ name: new P.Common.Name('Ada') }))
  expect(announcementText(build.createRoot(blocks))).toBe(announced)
})
