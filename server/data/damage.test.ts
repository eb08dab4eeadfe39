import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { isDamaged } from './damage.ts'
import { openData } from './data.ts'

const root = mkdtempSync(join(tmpdir(), 'mirevo-damage-'))
let whole: Buffer
beforeAll(async () => {
  const data = openData(join(root, 'whole'))
  data.transaction(() => {
    for (let at = 0; at < 500; at++) data.addresses.put(`${'x'.repeat(500)}${at}`, at)
  })
  await data.close()
  whole = readFileSync(join(root, 'whole/data.mdb'))
})
afterAll(() => rmSync(root, { recursive: true, force: true }))

test.each<[string, boolean, (() => Buffer)?]>([
  ['missing', false],
  ['whole', false, () => whole],
  ['new and empty', false, () => Buffer.alloc(0)],
  ['truncated', true, () => whole.subarray(0, whole.length / 2)],
  ['partly overwritten', true, () => Buffer.from(whole).fill(0, 8192)],
  ['of another format', true, () => Buffer.alloc(10_000, 'Dear diary')],
])('reports whether a store that is %s is damaged: %s', async (name, damaged, bytes) => {
  const folder = join(root, `of ${name}`)
  if (bytes) {
    mkdirSync(folder)
    writeFileSync(join(folder, 'data.mdb'), bytes())
  }
  expect(await isDamaged(folder)).toBe(damaged)
})
