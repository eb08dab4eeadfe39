import { expect, test } from 'vitest'
import type { LinkKind } from '#client/model/profileLinks.ts'
import { describeLinkError, normalizeLink } from './linkInput.ts'

test.each<[LinkKind, string, string]>([
  ['Instagram', ' @ann ', 'ann'],
  ['Twitch', 'ann', 'ann'],
  ['LinkedIn', 'https://www.linkedin.com/in/ann-müller-12/', 'ann-müller-12'],
  ['LinkedIn', 'de.linkedin.com/in/ann?trk=profile', 'ann'],
  ['Tiktok', 'https://www.tiktok.com/@ann?lang=en', 'ann'],
  ['Twitter', 'HTTPS://Twitter.com/ann', 'ann'],
  ['Facebook', 'https://m.facebook.com/profile.php?id=100&ref=bookmarks', 'profile.php?id=100'],
  ['Discord', 'ann b#1234', 'ann b#1234'],
  ['Email', 'mailto:ann@ann.example', 'ann@ann.example'],
  ['Website', 'ann.example/@ann', 'ann.example/@ann'],
  ['Website', 'https://ann.example:8080/a b', 'https://ann.example:8080/a b'],
  ['Instagram', 'ann.smith', 'ann.smith'],
  ['Instagram', '', ''],
])('%s stores "%s" as "%s"', (kind, typed, stored) => {
  expect(normalizeLink(kind, typed)).toBe(stored)
  expect(describeLinkError(kind, stored)).toBeNull()
})

test.each<[LinkKind, string]>([
  ['Website', 'javascript:alert(1)'],
  ['Website', 'my page'],
  ['Website', 'ann'],
  ['Website', 'https://https://ann.example'],
  ['Website', 'ann@ann.example'],
  ['Email', 'ann'],
  ['LinkedIn', 'https://www.linkedin.com/company/ann'],
  ['Instagram', 'https://www.instagram.com/'],
  ['Instagram', 'facebook.com/ann'],
  ['Instagram', 'https://notinstagram.com/ann'],
  ['Twitch', 'Ann Smith'],
])('%s refuses "%s"', (kind, typed) => expect(describeLinkError(kind, normalizeLink(kind, typed))).toMatch(/valid/))
