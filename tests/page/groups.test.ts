import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import type { Person } from '#server/testing.ts'
import { useSite } from './browser.ts'
import { createGroup } from './groupChat.ts'

const site = useSite()
const { AccountChange, GroupListChange } = P.Account

const change = (person: Person, accountChange: P.Account.AccountChange) =>
  person.call(
    'AccountChangeAccount',
    new P.Account.ChangeAccountInput({ accountId: person.accountId, change: accountChange }),
  )

/** Opens a page with three groups. The first two are in one list, and the second is also in another. */
async function openGroups(name: string) {
  const person = await site.server.newPerson(name)
  const ids: P.Id.GroupId[] = []
  for (const group of ['Chess', 'Cooks', 'Riders']) ids.push(await createGroup(person, group))
  const lists: P.Id.GroupListId[] = []
  for (const [list, groupIds] of [
    ['Evenings', ids.slice(0, 2)],
    ['Weekends', ids.slice(1, 2)],
  ] as const) {
    const record = new P.Account.GroupList({
      name: new P.Common.Name(list),
      groupIdList: new P.Id.GroupIdList([...groupIds]),
    })
    const event = new P.Account.GroupListEvent(new P.Id.GroupListId(0), GroupListChange.Create(record))
    const made = (await change(person, AccountChange.GroupList(event))).change!
    lists.push((made.value as P.Account.GroupListEvent).groupListId)
  }
  await change(person, AccountChange.GroupListIdList(new P.Id.GroupListIdList(lists)))
  const { page } = await site.openAs(person, '/groups', {
    reducedMotion: 'reduce',
    viewport: { width: 1280, height: 1400 },
  })
  await page.getByRole('button', { name: 'Edit' }).click()
  const section = (title: string) =>
    page.locator('.group-list-component', { has: page.getByRole('heading', { name: title }) })
  return {
    page,
    section,
    tile: (title: string, group: string) => section(title).locator('.profile-preview', { hasText: group }),
    /** Returns the titles of the visible lists, each with its groups. */
    shown: () =>
      page
        .locator('.group-list-component:visible')
        .evaluateAll(found =>
          found.map(each => [...each.querySelectorAll('h4, .profile-preview__title')].map(text => text.textContent)),
        ),
  }
}

async function drag(page: Page, from: Locator, to: Locator) {
  await from.hover()
  await page.mouse.down()
  const { x, y, width, height } = (await to.boundingBox())!
  const [left, top] = [x + width / 2, y + height / 2]
  await page.mouse.move(left, top, { steps: 10 })
  await page.mouse.move(left + 5, top + 5, { steps: 5 })
  await page.mouse.up()
}

test('groups can be dragged between lists, and lists can be reordered by dragging', async () => {
  const { page, section, tile, shown } = await openGroups('Ada')
  expect(await shown()).toEqual([
    ['Evenings', 'Chess', 'Cooks'],
    ['Weekends', 'Cooks'],
    ['Unlisted', 'Riders'],
  ])
  await drag(page, tile('Evenings', 'Cooks'), tile('Weekends', 'Cooks'))
  await drag(page, tile('Evenings', 'Chess'), section('Weekends').locator('.group-list-component__groups'))
  await expect.poll(shown).toEqual([
    ['Evenings', 'Cooks'],
    ['Weekends', 'Cooks', 'Chess'],
    ['Unlisted', 'Riders'],
  ])

  const handle = (title: string) => section(title).locator('.gallery-page-list__handle')
  await drag(page, handle('Weekends'), handle('Evenings'))
  await drag(page, tile('Evenings', 'Cooks'), tile('Unlisted', 'Riders'))
  const arranged = [['Weekends', 'Cooks', 'Chess'], ['Evenings'], ['Unlisted', 'Riders']]
  await expect.poll(shown).toEqual(arranged)

  await page.reload()
  await page.getByRole('button', { name: 'Edit' }).click()
  expect(await shown()).toEqual(arranged)
  expect(page.consoleErrors).toEqual([])
})

test('a group that is dragged by touch follows the finger', async () => {
  const { page, tile } = await openGroups('Cleo')
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  const finger = await page.context().newCDPSession(page)
  const { x, y } = (await tile('Evenings', 'Chess').boundingBox())!
  const touch = (type: 'touchStart' | 'touchMove', down: number) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x: x + 50, y: y + 50 + down }] })
  await touch('touchStart', 0)
  // Otherwise, some browsers would start a native drag during a long touch.
  expect(await page.locator('.sortable-chosen').evaluate((chosen: HTMLElement) => chosen.draggable)).toBe(false)
  for (const down of [20, 100, 200]) await touch('touchMove', down)
  const dragged = page.locator('.sortable-drag')
  await expect.poll(async () => Math.abs((await dragged.boundingBox())!.y - y - 200)).toBeLessThan(30)
})

test('a refused move is undone, and deleting the last list ends the edit mode', async () => {
  const { page, tile, shown } = await openGroups('Ben')
  const before = await shown()
  site.refuse('AccountChangeAccount', 'Not now')
  await drag(page, tile('Unlisted', 'Riders'), tile('Evenings', 'Chess'))
  await page.getByText('Not now').waitFor()
  expect(await shown()).toEqual(before)
  site.resetFaults()

  for (const rest of [2, 1]) {
    await page.getByRole('button', { name: 'Delete' }).first().click()
    await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
    await expect.poll(async () => (await shown()).length).toBe(rest)
  }
  expect(await shown()).toEqual([['Unlisted', 'Chess', 'Cooks', 'Riders']])
  expect(await page.getByRole('button', { name: 'Edit' }).count()).toBe(0)
  await page.getByPlaceholder('Search...').fill('zebra')
  await page.getByText('No results were found for "zebra".').waitFor()
})
