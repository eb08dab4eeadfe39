import { nextTick } from 'vue'
import { expect, it } from 'vitest'
import { useChatStore } from '#client/stores/chat.ts'
import { eventBus } from '#ui/kit/base/eventBus.ts'
import { mount } from '#ui/testing.ts'
import { useTypedKeys } from './typedKeys.ts'

const open = () => mount({ setup: useTypedKeys, render: () => null })
/** Whether each key was kept. */
async function type(keys: Iterable<string>, more: KeyboardEventInit = {}) {
  const kept: boolean[] = []
  for (const key of keys) {
    const press = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...more })
    document.body.dispatchEvent(press)
    kept.push(press.defaultPrevented)
    await nextTick()
  }
  return kept
}

it.each<[string[], KeyboardEventInit, string]>([
  [[...'hZ7_@/#>-'], {}, 'hZ7_@/#>-'],
  [[' ', 'é', '+', 'Enter', 'F5'], {}, ''],
  [[...' Né, oder?'], {}, 'Né, oder?'],
  [['k'], { ctrlKey: true }, ''],
  [['k'], { altKey: true }, ''],
  [['K'], { shiftKey: true }, 'K'],
])('%j with %o starts "%s"', async (keys, more, started) => {
  await open()
  await type(keys, more)
  expect(useChatStore().messageBuffer).toBe(started)
})

it('keeps every letter until a composer takes them itself', async () => {
  await open()
  const chat = useChatStore()
  expect(await type('hey')).toEqual([true, true, true])
  expect([chat.composingMessage, chat.messageBuffer]).toEqual([true, 'hey'])

  eventBus.emit('MESSAGE_COMPOSER_READY')
  expect(await type('o')).toEqual([false])
  chat.doChatStoreCleanup()
  await nextTick()
  await type('b')
  expect(chat.messageBuffer).toBe('b')

  chat.doChatStoreCleanup()
  chat.editingMessage = 3
  await nextTick()
  await type('x')
  expect([chat.composingMessage, chat.messageBuffer]).toEqual([false, ''])
})
