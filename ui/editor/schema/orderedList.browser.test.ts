import { userEvent } from 'vitest/browser'
import { expect, test } from 'vitest'
import { openForTyping, outlineOf } from '../testing.ts'

test.each([
  ['1. a', 'orderedList(listItem(paragraph(a)))'],
  ['2. a', 'paragraph(2. a)'],
  ['1. a{Enter}{Enter}2. b', 'orderedList(listItem(paragraph(a)) listItem(paragraph(b)))'],
  ['1. a{Enter}{Enter}3. b', 'orderedList(listItem(paragraph(a))) paragraph(3. b)'],
])('typing %j creates %s', async (keys, expected) => {
  const { editor } = await openForTyping()
  editor.view.focus()
  await userEvent.keyboard(keys)
  expect(outlineOf(editor)).toBe(expected)
})
