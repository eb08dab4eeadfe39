import { afterEach, expect, it, vi } from 'vitest'
import { requesterOf } from '../testing.ts'
import { AssetUploader } from './upload.ts'

const requester = requesterOf()
const text = new File(['words'], 'note.txt', { type: 'text/plain' })

afterEach(() => vi.restoreAllMocks())

it("sends the file with the user's credentials, and doesn't compress files that aren't images", async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const fetch = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response(null, { status: 201 }))
  await new AssetUploader(requester, 4, text, { compress: true }).upload()
  const [address, { method, headers, body }] = fetch.mock.calls[0] as [string, RequestInit]
  expect([method, address]).toEqual(['POST', 'https://app.mirevo.example/asset'])
  expect(headers).toEqual({ MirAccountID: '1', MirAssetID: '4', MirDeviceID: '2', MirEmailID: '3', MirToken: 'secret' })
  expect(await ((body as FormData).get('file') as File).text()).toBe('words')
  expect(String(warn.mock.calls)).toMatch(/\[AssetUploader\/compress]: Image compression was requested for a file/)
})

it.each([
  [503, 'Image uploading is currently unavailable.  Please try again later.', undefined],
  [200, 'An unexpected error occurred while trying to upload this file.', /status of: \[200]$/],
])('rejects when the response status is %i', async (status, message, cause) => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response('why', { status }))
  const failure: Error = await new AssetUploader(requester, 4, text).upload().then(
    () => expect.fail('It should have failed'),
    error => error,
  )
  expect(failure.message).toBe(message)
  if (cause) expect((failure.cause as Error).message).toMatch(cause)
  expect(log.mock.calls.flat()).toContain('why')
})
