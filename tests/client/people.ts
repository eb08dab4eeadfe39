/** What other people do while the client looks on. */
import * as P from '#protocol'
import type { Person } from '#server/testing.ts'

const { MessageChange } = P.Chat

export const text = (content: string) =>
  new P.Display.Element({
    kind: P.Display.ElementKind.Root(
      new P.Display.Elements([
        new P.Display.Element({ kind: P.Display.ElementKind.Text(new P.TorvelRuntime.TorvelString(content)) }),
      ]),
    ),
  })

export const changeMessage = (who: Person, groupId: number, messageId: number, change: P.Chat.MessageChange) =>
  who.call(
    'GroupChangeMessage',
    new P.Group.ChangeMessageInput({
      groupId: new P.Id.GroupId(groupId),
      messageId: new P.Id.MessageId(messageId),
      change,
    }),
  )
export const write = (who: Person, groupId: number, content: string) =>
  changeMessage(who, groupId, 0, MessageChange.Create(new P.Chat.Message({ element: text(content) })))
