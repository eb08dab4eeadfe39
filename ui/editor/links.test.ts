import { expect, test } from 'vitest'
import { resolveLinkTarget, toSafeHref, toSafePictureAddress } from './links.ts'

test.each([
  ['https://mirevo.example/a?b#c', 'https://mirevo.example/a?b#c'],
  ['HTTP://mirevo.example', 'http://mirevo.example'],
  ['mailto:someone@mirevo.example', 'mailto:someone@mirevo.example'],
  ['someone@mirevo.example', 'mailto:someone@mirevo.example'],
  ['mirevo.example', 'https://mirevo.example'],
  ['mirevo.example:8080/a', 'https://mirevo.example:8080/a'],
  ['//mirevo.example', 'https://mirevo.example'],
  ['javascript:alert(1)', null],
  [' JavaScript:alert(1)', null],
  ['java\nscript:alert(1)', null],
  ['\u0001javascript:alert(1)', null],
  ['data:text/html,hello', null],
  ['file:///etc/passwd', null],
  ['/settings', null],
  [' ', null],
  [undefined, null],
])('the link %j opens %j', (stored, opened) => {
  expect(toSafeHref(stored)).toBe(opened)
})

test.each([
  ['here', 'https://a.com/b', null],
  ['README.md', 'https://a.com/b', null],
  ['Node.js', 'https://a.com/b', null],
  ['example.com', 'https://docs.example.com/start', null],
  ['www.example.com/a', 'https://example.com/b', null],
  ['docs.example.com', 'https://example.com', 'https://docs.example.com'],
  ['bank.com', 'https://evil.example/bank.com', 'https://bank.com'],
  ['(https://bank.com) ', 'https://bank.com.evil.example', 'https://bank.com'],
  ['bank.com', 'https://bank.com@evil.example', 'https://bank.com'],
  ['https://README.md', 'https://a.com', 'https://README.md'],
  ['bank.com profits rise', 'https://news.example', null],
  ['Sign in (https://bank.com/login) now', 'https://evil.example', 'https://bank.com/login'],
  ['→ bank\u200B．com', 'https://evil.example', 'https://bank.com'],
  ['Sign in:https://bank.com|now', 'https://evil.example', 'https://bank.com'],
  ['See archive.org/https://bank.com', 'https://archive.org/https://bank.com', null],
  ['\u202Emoc.knab', 'https://evil.example', 'https://bank.com'],
  ['\u2067com\u200F.\u200Fmybank\u2069', 'https://evil.example', 'https://mybank.com'],
  ['\u043A\u0438\u043D\u043E.\u0440\u0443', 'https://kino.example', null],
  ['公式サイトbank.com', 'https://bank.com/login', null],
  ['こちらhttps://bank.com/login', 'https://evil.example', 'https://bank.com/login'],
  ['日本a.jp', 'https://日本a.jp', null],
  ['me@a.com', 'mailto:Me@a.com', null],
  ['me@a.com', 'mailto:not.me@a.com', 'mailto:me@a.com'],
])('a link with the text %j and the address %s is redirected to: %s', (text, href, elsewhere) => {
  expect(resolveLinkTarget(text, href)).toBe(elsewhere ?? href)
})

test.each([
  ['https://pictures.example/a.png', true],
  ['http://pictures.example/a.png', false],
  ['data:image/svg+xml,<svg/>', false],
  ['blob:https://assets.mirevo.example/0d9f4c0e', false],
  ['a.png', false],
])('the picture %s is loaded: %s', (address, loaded) => {
  expect(toSafePictureAddress(address) !== null).toBe(loaded)
})
