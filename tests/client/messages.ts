/** Helpers that send messages as other users. */
import * as P from '#protocol'
import type { Person } from '#server/testing.ts'

const { Element, ElementKind, Elements } = P.Display

/** Creates the content of a message with one line of text. */
export const messageContent = (text: string) => {
  const element = new Element({ kind: ElementKind.Text(new P.TorvelRuntime.TorvelString(text)) })
  const block = new Element({ kind: ElementKind.Block(new Elements([element])) })
  return new Element({ kind: ElementKind.Root(new Elements([block])) })
}

export const sendMessageAs = (sender: Person, groupId: number, text: string) =>
  sender.changeMessage(
    new P.Id.GroupId(groupId),
    0,
    P.Chat.MessageChange.Create(new P.Chat.Message({ element: messageContent(text) })),
  )
