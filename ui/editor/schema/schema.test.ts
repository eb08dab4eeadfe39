import { getSchema } from '@tiptap/core'
import { expect, test } from 'vitest'
import { DisplayContentConverter } from '../convert/displayContentConverter.ts'
import { MarkName, NodeName } from '../model/names.ts'
import { schemaExtensions } from './extensions.ts'

const schema = getSchema(schemaExtensions)

test('supports every node and mark that a message can contain', () => {
  const dropped: string[] = [NodeName.BlockPlaceholder, NodeName.Link, NodeName.TaggedPost]
  expect(Object.keys(schema.nodes)).toEqual(
    expect.arrayContaining(Object.values(NodeName).filter(name => !dropped.includes(name))),
  )
  expect(Object.keys(schema.marks)).toEqual([
    MarkName.Link,
    MarkName.TextStyle,
    MarkName.Bold,
    MarkName.Italic,
    MarkName.Strike,
    MarkName.Underline,
    MarkName.Code,
    MarkName.Subscript,
    MarkName.Superscript,
    MarkName.MSpoiler,
  ])
})

test('keeps a bold link as a link when it is saved', () => {
  const text = schema.text('here', [schema.mark('bold'), schema.mark('mLink', { href: 'https://mirevo.example' })])
  const doc = schema.node('doc', null, [schema.node('paragraph', null, text)])
  const saved = DisplayContentConverter.toTorvelFromJSONContent(doc.toJSON())
  const opened = DisplayContentConverter.toJSON(saved)
  const marks = opened.content![0]!.content![0]!.marks!.map(({ type }) => type)
  expect(marks).toEqual(['mLink', 'bold'])
})
