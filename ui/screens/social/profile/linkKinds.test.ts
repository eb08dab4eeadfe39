import { expect, test } from 'vitest'
import type { LinkKind } from '#client/model/profileLinks.ts'
import { linkAddress, linkLabel } from './linkKinds.ts'

test.each<[LinkKind, string, string | null]>([
  ['Website', 'http://ann.example/a?b', 'http://ann.example/a?b'],
  ['Website', 'HTTPS://ann.example', 'HTTPS://ann.example'],
  ['Website', 'ann.example', 'https://ann.example'],
  ['Website', 'ann.example:8080/a', 'https://ann.example:8080/a'],
  ['Website', 'javascript:alert(1)', null],
  ['Website', 'file:///etc/passwd', null],
  ['Website', ' javascript:alert(1)', 'https:// javascript:alert(1)'],
  ['Email', 'ann@example.com', 'mailto:ann@example.com'],
  ['Youtube', 'ann', 'https://www.youtube.com/@ann'],
  ['LinkedIn', '../ann', 'https://www.linkedin.com/in/../ann'],
])('returns the address of a link: %s %s', (kind, value, address) => expect(linkAddress({ kind, value })).toBe(address))

test('returns the name of the service', () => expect(linkLabel('Twitter')).toBe('X'))
