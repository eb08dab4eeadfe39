import { expect, test } from 'vitest'
import { Schema } from './schema.ts'

test.each([
  ['call Count 2: Name -> uint32', 'a.schema:3: Count must have named input and output types, or "empty".'],
  ['call Count 2: string -> Name', 'a.schema:3: Count must have named input and output types, or "empty".'],
  ['call Count 2: Name', 'a.schema:3: Count must have named input and output types, or "empty".'],
  ['stream Count 1: -> empty', "a.schema:3: Count can't have the id 1: it belongs to Shop.Name."],
  ['union Count 2: 1 One, 2 Two, 1 Three', "a.schema:3: Three can't have the number 1: it belongs to One."],
  ['struct Count 2: 1 size uint8, name Name', 'a.schema:3: struct Count 2: 1 size uint8, name Name'],
  ['struct Count 2: 1 name Name; 2 size uint8', 'a.schema:3: struct Count 2: 1 name Name; 2 size uint8'],
])('rejects "%s" with a reason', (line, reason) => {
  expect(() => new Schema().parse(`namespace Shop\nalias Name 1: string\n${line}\n`, 'a.schema')).toThrow(reason)
})
