import { expect, test, vi } from 'vitest'
import { nextTick, reactive } from 'vue'
import * as P from '#protocol'
import { AccountProfile } from '#client/model/account/profile.ts'
import { GroupProfile } from '#client/model/group/profile.ts'
import { mount, translate } from '#ui/testing.ts'
import { useAppLayoutStore } from '../base/appLayout.ts'
import { provideScreenDialogs } from '../overlay/screenDialogs.ts'
import ProfileCover from './ProfileCover.vue'
import ProfileName from './ProfileName.vue'
import ProfilePicture from './ProfilePicture.vue'
import ProfileProfilePicture from './ProfileProfilePicture.vue'

const busy = new AccountProfile(1, new P.Account.Profile({}))
busy.name = 'Ada'
busy.isOnline = true
busy.recordedStatus = P.Account.Status.Busy()
const group = new GroupProfile(new P.Id.GroupId(2), new P.Group.Profile({}))

async function picture(props: object) {
  const click = vi.fn()
  const page = await mount(ProfileProfilePicture, { profile: busy, onClick: click, ...props })
  await expect.poll(() => page.find('.profile-picture')).toBeTruthy()
  return { ...page, click, el: page.find('.profile-picture')! }
}
const card = async () => ({ default: { render: () => null } })
provideScreenDialogs({ profileCard: card, groupInvitation: card })
const openDialogs = () => useAppLayoutStore().getOverlays().length

test('a picture opens the card of its profile', async () => {
  const { el, click } = await picture({})
  el.click()
  await expect.poll(openDialogs).toBe(1)
  expect([el.tagName, click.mock.calls]).toEqual(['BUTTON', []])
})

test.each([
  [true, 'BUTTON', 1],
  [false, 'DIV', 0],
])('without the card, a picture emits clicks only if it is clickable: %s', async (isClickable, tag, presses) => {
  const { el, click } = await picture({ showProfilePreview: false, isClickable })
  el.click()
  expect([el.tagName, click.mock.calls.length, openDialogs()]).toEqual([tag, presses, 0])
})

test.each([
  [{}, true],
  [{ showOnlineStatus: false }, false],
  [{ profile: group }, false],
])('shows the presence of an account as a ring around its picture (%#)', async (props, hasRing) => {
  const { el } = await picture(props)
  expect(el.classList.contains('profile-picture--busy')).toBe(hasRing)
})

test('updates a name after the browser has translated it', async () => {
  const profile = reactive(new AccountProfile(6, new P.Account.Profile({})))
  profile.name = 'Rose'
  const { find } = await mount(ProfileName, { profile })
  translate(find('.profile-name')!)
  profile.name = 'Lily'
  await nextTick()
  expect(find('.profile-name')!.textContent).toBe('Lily')
})

test('shows the default picture if another one fails to load', async () => {
  const profile = new AccountProfile(3, new P.Account.Profile({}))
  profile.profilePicture.update('gone')
  const { find } = await mount(ProfilePicture, { profile })
  const image = find<HTMLImageElement>('img')!
  expect(image.src).toContain('gone')
  image.dispatchEvent(new Event('error'))
  await expect.poll(() => image.src).toBe(profile.profilePicture.defaultSource)
  // The default picture may fail as well.
  image.dispatchEvent(new Event('error'))
  await nextTick()
  expect(image.src).toBe(profile.profilePicture.defaultSource)
})

test('hides a cover that fails to load, and shows the next one', async () => {
  const profile = reactive(new AccountProfile(4, new P.Account.Profile({})))
  profile.cover.update('gone')
  const { find } = await mount(ProfileCover, { profile })
  find('img')!.dispatchEvent(new Event('error'))
  await expect.poll(() => find('img')).toBeNull()
  profile.cover.update('good')
  await expect.poll(() => find<HTMLImageElement>('img')?.src).toContain('good')
})

test('a double click enlarges a cover once', async () => {
  const profile = new AccountProfile(5, new P.Account.Profile({}))
  profile.cover.update('wide')
  const { el } = await mount(ProfileCover, { profile, zoomable: true })
  el.click()
  el.click()
  await expect.poll(openDialogs, { timeout: 10_000 }).toBeGreaterThan(0)
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(openDialogs()).toBe(1)
})

test.each([
  [{ profile: busy }, 'AdaBusy', 1],
  [{ profile: busy, hoverable: false }, 'AdaBusy', 0],
  [{ profile: busy, clickable: false, includeBadges: false }, 'Ada', 0],
  [{}, 'Unknown', 0],
])('a click on a name opens the card only if it is clickable (%#)', async (props, text, dialogs) => {
  const { el, find } = await mount(ProfileName, props)
  expect(el.textContent).toBe(text)
  find('.profile-name')!.click()
  await new Promise(resolve => setTimeout(resolve, 50))
  await expect.poll(openDialogs).toBe(dialogs)
})
