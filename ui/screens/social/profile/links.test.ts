import { getActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import type * as P from '#protocol'
import { fillTestStores } from '#client/describe/testing.ts'
import { type LinkData, ProfileLinkSet } from '#client/model/profileLinks.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'
import OverlayLayer from '#ui/kit/overlay/OverlayLayer.vue'
import { mount } from '#ui/testing.ts'
import { ALL_LINK_KINDS } from './linkKinds.ts'
import ProfileLinks from './ProfileLinks.vue'
import SetUpProfileLinks from './SetUpProfileLinks.vue'

const { linkDataToLinks } = ProfileLinkSet
function adaWith(...links: LinkData[]) {
  fillTestStores()
  const profile = useAccountStore().getProfile(1)!
  profile.links.update(linkDataToLinks(links))
  return profile
}
const SITE: LinkData = { kind: 'Website', value: 'ada.example' }
const EMAIL: LinkData = { kind: 'Email', value: 'ada@ada.example' }

test.each<[string, LinkData[], object, string[] | null]>([
  ['a visitor, with links', [SITE, EMAIL], {}, ['Website', 'Email']],
  ['a visitor, without links', [], {}, null],
  ['the owner, without links', [], { editable: true, isMe: true }, ['Edit Links']],
  ['an editor who is not the owner', [], { editable: true }, []],
])('shows the expected links and buttons to %s', async (_, links, rights, buttons) => {
  const { find } = await mount(ProfileLinks, { profile: adaWith(...links), ...rights }, { pinia: getActivePinia()! })
  const list = find('.profile-links')
  const shown = list && [...list.querySelectorAll('button')].map(button => button.getAttribute('aria-label'))
  expect(shown).toEqual(buttons)
  expect(list?.textContent?.includes('There are no social media links set.') ?? false).toBe(!!list && !links.length)
})

test('opens the address of a link, unless it would run a script', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  const profile = adaWith(SITE)
  const { find } = await mount(ProfileLinks, { profile }, { pinia: getActivePinia()! })
  find('.profile-link button')!.click()
  expect(open.mock.calls.map(([address]) => address)).toEqual(['https://ada.example'])
  profile.links.update(linkDataToLinks([{ kind: 'Website', value: 'javascript:alert(1)' }]))
  await vi.waitFor(() => expect(find('a')).toBeNull())
  expect(find<HTMLButtonElement>('.profile-link button')!.disabled).toBe(true)
})

function fieldsOf({ find }: Awaited<ReturnType<typeof mount>>) {
  const field = (label: string) => find<HTMLInputElement>(`input[aria-label="${label}"]`)!
  const type = (label: string, text: string) => {
    field(label).value = text
    field(label).dispatchEvent(new Event('change'))
  }
  return { field, type }
}
async function openForm(props: Record<string, unknown>) {
  const page = await mount(OverlayLayer, {}, { pinia: getActivePinia()! })
  useAppLayoutStore().setOverlay(SetUpProfileLinks, props)
  return { find: page.find, ...fieldsOf(page) }
}

test('saves all links, including changes by others while the form was open', async () => {
  const profile = adaWith(SITE, EMAIL)
  const onLinksChange = vi.fn<(links: P.Common.Links) => void>()
  const { find, field, type } = await openForm({ profile, onLinksChange })
  await vi.waitFor(() => expect(field('Website').value).toBe('ada.example'))
  type('Website', '')
  type('TikTok', ' ada ')
  profile.links.update(linkDataToLinks([SITE, EMAIL, { kind: 'Discord', value: 'ada#1' }]))
  await vi.waitFor(() => expect(field('Discord').value).toBe('ada#1'))
  find('form')!.dispatchEvent(new Event('submit'))

  const [links] = onLinksChange.mock.calls[0]!
  expect(links.values.map(({ is }) => is)).toEqual(ALL_LINK_KINDS)
  expect(new ProfileLinkSet({ links }).getLinkData()).toEqual([
    { kind: 'Discord', value: 'ada#1' },
    EMAIL,
    { kind: 'Tiktok', value: 'ada' },
  ])
})

test('keeps the form open and focuses the field if an address is invalid', async () => {
  const onLinksChange = vi.fn()
  const { find, field, type } = await openForm({ profile: adaWith(SITE), onLinksChange })
  await vi.waitFor(() => expect(field('Website').value).toBe('ada.example'))
  type('Website', 'javascript:alert(1)')
  find('form')!.dispatchEvent(new Event('submit'))
  await vi.waitFor(() => expect(document.activeElement).toBe(field('Website')))
  expect(find(`#${field('Website').getAttribute('aria-describedby')}`)!.textContent).toContain('valid URL')
  expect(onLinksChange).not.toHaveBeenCalled()
})

test('opens the form again with the typed links when they are refused, even if the card is closed', async () => {
  const onUpdate = vi.fn(async (_: P.Common.Links) => true).mockResolvedValueOnce(false)
  const card = { profile: adaWith(SITE, EMAIL), editable: true, isMe: true, onUpdate }
  const Page = ({ isOpen }: { isOpen: boolean }) => [isOpen ? h(ProfileLinks, card) : null, h(OverlayLayer)]
  Page.props = ['isOpen']
  const page = await mount(Page, { isOpen: true }, { pinia: getActivePinia()! })
  const openForms = () => useAppLayoutStore().overlays.length
  page.find('button[aria-label="Edit Links"]')!.click()
  await vi.waitFor(() => expect(page.find('form')).not.toBeNull())
  const { type, field } = fieldsOf(page)
  type('Twitch', 'ada')
  type('Email', '')
  await page.set({ isOpen: false })

  const first = page.find('form')!
  first.dispatchEvent(new Event('submit'))
  await vi.waitFor(() => expect([first.isConnected, openForms()]).toEqual([false, 1]))
  expect([field('Twitch').value, field('Email').value]).toEqual(['ada', ''])
  page.find('form')!.dispatchEvent(new Event('submit'))
  await vi.waitFor(() => expect(openForms()).toBe(0))
  expect(new ProfileLinkSet({ links: onUpdate.mock.calls[1]![0] }).getLinkData()).toEqual([
    { kind: 'Twitch', value: 'ada' },
    SITE,
  ])
})
