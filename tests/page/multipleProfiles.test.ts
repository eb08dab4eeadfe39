import { expect, test } from 'vitest'
import * as P from '#protocol'
import { sendMessageAs } from '../client/messages.ts'
import { pathOf, useSite } from './browser.ts'
import { useFaultyProxy } from './faultyProxy.ts'
import { createGroup, openGroupChat } from './groupChat.ts'

const site = useSite()
const proxy = useFaultyProxy(site)
const withNotifications = (name: string) => `${name}, New Notifications`
const { Accepted, Invited } = P.Group.MemberChange

test.each([
  ['wide', 1280],
  ['narrow', 420],
])('in a %s window, the dock shows the notifications of each profile, and a click switches to it', async (_, width) => {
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
  await sendMessageAs(ben, garden.value, 'Welcome')
  await expect.poll(docked).toEqual(['Ada', withNotifications('Work'), 'Home'])
  const request = P.Account.FriendChange.Invited(P.Account.InviteRole.Sender())
  await ben.changeFriend(P.Account.FriendId.AccountId(ada.accountId), request)
  await expect.poll(docked).toEqual([withNotifications('Ada'), withNotifications('Work'), 'Home'])

  await page.getByRole('button', { name: withNotifications('Work') }).dblclick()
  await page.waitForURL('**/friends')
  await page.locator('.context-switcher').waitFor({ state: 'detached' })
  await expect.poll(docked).toEqual(['Work', withNotifications('Ada'), withNotifications('Garden')])
  expect(await page.locator('.docked-item--active').getAttribute('aria-label')).toBe('Work')
  await page.reload()
  await expect.poll(docked).toEqual(['Work', withNotifications('Ada'), withNotifications('Garden')])
  expect(page.consoleErrors).toEqual([])
})

test('notifications of another profile stay unread until their page opens, not just the profile', async () => {
  const [ida, jan] = [await site.server.newPerson('Ida'), await site.server.newPerson('Jan')]
  await ida.addProfile('Work')
  const { page } = await site.openAs(ida, '/me/settings')
  const openFriends = () => page.getByRole('link', { name: 'Friends', exact: true }).click()
  await page.click('#navigation_More button')
  await page.locator('.account-drawer-profile', { hasText: 'Work' }).click()
  await openFriends()
  await page.waitForURL('**/friends')

  await ida.befriend(jan)
  await page.getByRole('button', { name: withNotifications('Ida') }).click()
  await page.waitForURL('**/me/settings')
  await page.waitForTimeout(700)
  await page.getByRole('button', { name: withNotifications('Ida') }).waitFor()
  await openFriends()
  await page.getByRole('button', { name: 'Ida', exact: true }).waitFor()
})

test('switching the profile with a group open docks the group for the new profile, too', async () => {
  const { owner, groupId, path } = await openGroupChat(site, ['Kim', 'Lea'])
  const work = await owner.addProfile('Work')
  await owner.changeMember(groupId, work, Invited(new P.Group.Member({ roleId: new P.Id.RoleId(1) })))
  await work.changeMember(groupId, work, Accepted())
  const { page } = await site.openAs(owner, path)
  await page.click('#navigation_More button')
  await page.locator('.account-drawer-profile', { hasText: 'Work' }).click()
  await page.locator('.docked-item--active[aria-label=Garden]').waitFor()
  expect(pathOf(page)).toBe(path)
})

test('a submitted form applies to its profile, even if another one is active before the response', async () => {
  const uma = await site.server.newPerson('Uma')
  const work = await uma.addProfile('Work')
  const { page } = await site.openAs(uma, '/groups', { baseURL: proxy.address })
  const stored = ({ accountId }: Pick<typeof uma, 'accountId'>) => site.server.data.accounts.get(accountId.value)!
  const listsOf = (who: typeof uma) => stored(who).groupListIdList?.values.length ?? 0
  const openProfile = async (name: string) => {
    await page.click('#navigation_More button')
    await page.locator('.account-drawer-profile', { hasText: name }).click()
  }
  /** Submits a form over a slow connection, and switches to the other profile before the response. */
  async function sendAndLeave() {
    proxy.faults.delay = { toServer: 500, toPage: 500 }
    await page.keyboard.press('Enter')
    const close = async () => {
      await page.keyboard.press('Escape')
      return page.locator('.overlay').count()
    }
    await expect.poll(close).toBe(0)
    await openProfile('Work')
  }
  async function create(kind: string, name: string) {
    await page.locator('.qam__trigger').click()
    await page.locator('.qam-item-button', { hasText: kind }).click()
    await page.getByLabel('Name').fill(name)
  }

  await create('Group List', 'Evenings')
  await sendAndLeave()
  await expect.poll(() => listsOf(uma)).toBe(1)
  proxy.resetFaults()
  await openProfile('Uma')

  await create('A space for you', 'Chess')
  await page.getByRole('combobox', { name: 'Group List' }).click()
  await page.getByRole('option', { name: 'Evenings' }).click()
  await page.getByLabel('Name').focus()
  await sendAndLeave()
  await expect.poll(() => [...stored(uma).groupLists!.values()][0]!.groupIdList!.values.length).toBe(1)
  proxy.resetFaults()
  expect([listsOf(work), pathOf(page)]).toEqual([0, '/groups'])

  await openProfile('Uma')
  await openProfile('Uma')
  await page.getByRole('button', { name: 'Edit Links' }).click()
  await page.getByPlaceholder('X username').fill('uma')
  site.refuse('AccountChangeAccount', 'Not now')
  await sendAndLeave()
  await page.getByPlaceholder('X username').waitFor()
  site.resetFaults()
  proxy.resetFaults()
  await page.getByRole('button', { name: 'Save' }).click()
  await expect.poll(() => JSON.stringify(stored(uma).profile!.links ?? null)).toContain('uma')
  expect(stored(work).profile!.links).toBeUndefined()
})
