import { expect, test } from 'vitest'
import * as names from './names.ts'
import { iconClass } from './iconClass.ts'

test('returns the classes of an icon', () => {
  expect(iconClass('bell')).toBe('fa-solid fa-bell')
  expect(iconClass('bell', { active: true, hidden: false })).toBe('fa-solid fa-bell active')
  expect(iconClass('bell', ['a', 'b'])).toBe('fa-solid fa-bell a b')
  expect(iconClass(names.ICON_STAR_SLASH)).toBe('fa-solid-star-slash fa-kit')
})
