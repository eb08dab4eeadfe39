import { nextTick } from 'vue'
import { expect, it, onTestFinished } from 'vitest'
import { useChatStore } from '#client/stores/chat.ts'
import { eventBus } from '#ui/kit/base/eventBus.ts'
import { mount } from '#ui/testing.ts'
import { startsMessage, useTypedKeys } from './typedKeys.ts'

const press = (key: string, more: KeyboardEventInit = {}) =>
  new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...more })

function show(html: string) {
  const root = document.createElement('div')
  root.innerHTML = html
  document.body.append(root)
  onTestFinished(() => root.remove())
  return root.querySelector<HTMLElement>('[data-here]')!
}

it.each<[string, KeyboardEventInit, boolean]>([
  ...[...'hZ7_@/#>-'].map(key => [key, {}, true] as [string, KeyboardEventInit, boolean]),
  ...[' ', 'é', '+', 'Enter', 'F5'].map(key => [key, {}, false] as [string, KeyboardEventInit, boolean]),
  ['k', { ctrlKey: true }, false],
  ['k', { metaKey: true }, false],
  ['k', { altKey: true }, false],
  ['K', { shiftKey: true }, true],
])('%s starts a message: %o %s', (key, more, starts) => expect(startsMessage(press(key, more))).toBe(starts))

it.each<[string, string, boolean]>([
  ['a button', '<button data-here></button>', true],
  ['a checkbox', '<input type="checkbox" data-here>', true],
  ['a field', '<input type="search" data-here>', false],
  ['a rich text', '<div contenteditable="true"><p data-here></p></div>', false],
  ['a menu', '<div role="menu"><button data-here></button></div>', false],
  ['the page below a dialog', '<p data-here></p><div id="layer--overlay"><div role="dialog"></div></div>', false],
])('typed in %s', (_, html, starts) => {
  let started: boolean | undefined
  const here = show(html)
  here.addEventListener('keydown', event => (started = startsMessage(event)))
  here.dispatchEvent(press('h'))
  expect(started).toBe(starts)
})

it('keeps every letter until a composer takes them itself', async () => {
  await mount({ setup: useTypedKeys, render: () => null })
  const chat = useChatStore()
  const type = async (text: string) => {
    const presses = [...text].map(key => press(key))
    for (const each of presses) {
      document.body.dispatchEvent(each)
      await nextTick()
    }
    return presses.map(({ defaultPrevented }) => defaultPrevented)
  }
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
  await type('x')
  expect([chat.composingMessage, chat.messageBuffer]).toEqual([false, ''])
})
