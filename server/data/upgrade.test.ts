import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import * as P from '#protocol'
import { openData } from './data.ts'
import { upgrade } from './upgrade.ts'

const { ChatMessageCreate, ProfileName } = P.ChangeKind.GroupChangeKind

test('marks notifications as read that older pages showed as read, only once and except messages', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'mirevo-upgrade-'))
  const data = openData(folder)
  onTestFinished(async () => {
    await data.close()
    rmSync(folder, { recursive: true })
  })
  const created = new P.Torvel.SecondClock(5n)
  const tell = (id: number, changeKind: P.ChangeKind.GroupChangeKind) => {
    const kind = P.Notification.NotificationKind.GroupEvent(new P.Group.GroupEvent({ changeKind, created }))
    const notification = new P.Notification.Notification({ id: new P.Id.NotificationId(id), kind })
    data.transaction(() => data.notifications.put([1, id], notification))
  }
  tell(1, ProfileName())
  tell(2, ChatMessageCreate())
  upgrade(data)
  tell(3, ProfileName())
  upgrade(data)
  expect(data.notifications.values().map(({ read }) => read?.value)).toEqual([5n, undefined, undefined])
})
