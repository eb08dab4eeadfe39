import { expect, test } from 'vitest'
import * as P from '#protocol'
import { write } from '../client/people.ts'
import { useSite } from './browser.ts'
import { createGroup } from './groupChat.ts'

const site = useSite()
const withNews = (name: string) => `${name}, New Notifications`
const { Accepted, Invited } = P.Group.MemberChange

test.each([
  ['wide', 1280],
  ['narrow', 420],
])('in a %s window, each profile of an address shows its own news, and a press changes to it', async (_, width) => {
  const [ada, ben] = [await site.server.newPerson('Ada'), await site.server.newPerson('Ben')]
  const work = await ada.addProfile('Work')
  const [home, garden] = [await createGroup(ada, 'Home'), await createGroup(ben, 'Garden')]
  const { page } = await site.openAs(ada, `/groups/${home.value}/chat`, { viewport: { width, height: 800 } })
  const docked = async () => {
    if (width < 1025 && !(await page.locator('.dock').isVisible())) await page.click('#navigation_Home button')
    return page.locator('.docked-item').evaluateAll(items => items.map(item => item.getAttribute('aria-label')))
  }
  await expect.poll(docked).toEqual(['Ada', 'Home'])

  await ben.changeMember(garden, work, Invited(new P.Group.Member({ roleId: new P.Id.RoleId(1) })))
  await work.changeMember(garden, work, Accepted())
  await write(ben, garden.value, 'Welcome')
  await expect.poll(docked).toEqual(['Ada', withNews('Work'), 'Home'])
  const request = P.Account.FriendChange.Invited(P.Account.InviteRole.Sender())
  await ben.changeFriend(P.Account.FriendId.AccountId(ada.accountId), request)
  await expect.poll(docked).toEqual([withNews('Ada'), withNews('Work'), 'Home'])

  await page.getByRole('button', { name: withNews('Work') }).dblclick()
  await page.waitForURL('**/friends')
  await expect.poll(docked).toEqual(['Work', withNews('Ada'), withNews('Garden')])
  expect(await page.locator('.docked-item--active').getAttribute('aria-label')).toBe('Work')
  await page.reload()
  await expect.poll(docked).toEqual(['Work', withNews('Ada'), withNews('Garden')])
  expect(page.problems).toEqual([])
})
