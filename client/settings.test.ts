import { afterEach, expect, it } from 'vitest'
import { assetImageUrl } from './images.ts'
import { socketUrl } from './session/socket.ts'
import { settings, updateSettings, urlOnHost } from './settings.ts'

const product = { ...settings }
afterEach(() => updateSettings(product))

it('allows unencrypted connections to this machine only, and only if configured', () => {
  expect(urlOnHost('127.0.0.1:8080', '/a')).toBe('https://127.0.0.1:8080/a')
  updateSettings({ secure: false })
  expect(urlOnHost('127.0.0.1:8080', '/a', 'ws')).toBe('ws://127.0.0.1:8080/a')
  expect(['127.0.0.1.example', 'localhost.example', '10.0.0.1'].map(host => urlOnHost(host, ''))).toEqual([
    'https://127.0.0.1.example',
    'https://localhost.example',
    'https://10.0.0.1',
  ])
})

it("connects the socket to the page's host, or to the configured host for a local page", () => {
  updateSettings({ webHost: 'web.example' })
  expect(['', 'localhost', '127.0.0.1', 'app.mirevo.localhost'].map(socketUrl)).toEqual(
    Array(4).fill('wss://web.example/torvel'),
  )
  expect(socketUrl('other.example')).toBe('wss://other.example/torvel')
})

it('encodes a name so that it cannot change the rest of the URL', () => {
  updateSettings({ assetHost: 'files.example' })
  const names = ['../../mail', '..', 'a?b#c', '1a-2b']
  expect(names.map(name => new URL(assetImageUrl(name)).pathname)).toEqual(
    ['..%2F..%2Fmail', '', 'a%3Fb%23c', '1a-2b'].map(part => `/assets/staging/${part}`),
  )
})
