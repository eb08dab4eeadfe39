import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { createOptimisticSettings } from './optimisticSettings.ts'

vi.spyOn(console, 'error').mockImplementation(() => {})

test('includes pending changes and changes by others in each save, even from a page opened later', async () => {
  setActivePinia(createPinia())
  let stored = 'a'
  const answers: ((failure?: Error) => void)[] = []
  const open = (id = 'letters') =>
    createOptimisticSettings<Set<string>, string, boolean>({
      id,
      build: () => new Set(stored),
      set: (letters, letter, isIn) => void (isIn ? letters.add(letter) : letters.delete(letter)),
      async save(current) {
        await new Promise<void>((resolve, reject) => answers.push(failure => (failure ? reject(failure) : resolve())))
        stored = [...current()].join('')
      },
    })
  const shown = (page = open()) => [...page.current()].join('')
  const settle = () => new Promise(resolve => setTimeout(resolve))

  open().update('b', true)
  open().update('a', false)
  await settle()
  expect([shown(), shown(open('others'))]).toEqual(['b', 'a'])
  stored = 'ac'
  expect(shown()).toBe('cb')
  answers[0]!(new Error('refused'))
  await settle()
  expect(shown()).toBe('c')
  answers[1]!()
  await settle()
  expect([shown(), stored]).toEqual(['c', 'c'])
})
