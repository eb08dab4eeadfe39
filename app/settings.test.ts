import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { readSettings } from './settings.ts'
import { newSettingsFile } from './testing.ts'

test('prefers the environment, then the given settings, then the file, then the defaults', () => {
  const file = newSettingsFile()
  file.set('webHost', 'file.test')
  file.set('gifHost', 'gifs.test')
  const settings = readSettings(
    file,
    { webHost: 'given.test', assetHost: 'given.test' },
    { MIREVO_WEB_HOST: 'environment.test' },
  )
  expect(settings).toMatchObject({
    webHost: 'environment.test',
    assetHost: 'given.test',
    gifHost: 'gifs.test',
    updateFeed: '',
  })
  file.set('gifHost', 7)
  expect(() => readSettings(file, {}, {})).toThrow('"gifHost" must be a string')
})

test('renames an unreadable settings file instead of overwriting it', () => {
  const file = newSettingsFile()
  writeFileSync(file.path, '{ "webHost": "mine.test"')
  expect(file.get('webHost')).toBeUndefined()
  expect(readFileSync(`${file.path}.unreadable`, 'utf8')).toContain('mine.test')
  expect(existsSync(file.path)).toBe(false)
})
