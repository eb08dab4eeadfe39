import { createPinia, type Pinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import * as P from '#protocol'
import type { Wallet } from '#client/model/creatables/wallet.ts'
import { buildDefaultGroup } from '#client/model/group/defaultGroup.ts'
import type { Owner } from '#client/model/owner.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { requesterOf } from '#client/testing.ts'
import { useAuthStore } from '#client/session/auth.ts'
import { useCommerceStore } from '#client/stores/commerce.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { mount } from '#ui/testing.ts'
import { preferredWallet, recipientOptions } from './checkout.ts'
import PurchaseWidget from './PurchaseWidget.vue'

const ME = new P.Id.AccountId(1)
const OTHER = new P.Id.AccountId(2)
const EXPERIENCE = new P.Id.CreationId(5)
const product = { experienceId: EXPERIENCE.value, price: 20n }
const LIBRARY = new P.Id.LibraryId(9)
let pinia: Pinia

interface GroupFacts {
  owner?: P.Id.AccountId
  state?: P.Common.State
  libraryId?: P.Id.LibraryId
}

/** Signs in a member of groups with different owners, states and libraries. Group 6 isn't loaded. */
beforeEach(() => {
  pinia = createPinia()
  setActivePinia(pinia)
  useAuthStore().requester = requesterOf(ME.value)
  addGroup(1, 'Zoo')
  addGroup(2, 'Alps')
  addGroup(3, 'Others decide', { owner: OTHER })
  addGroup(4, 'Closed', { state: P.Common.State.Inactive() })
  addGroup(5, 'Has it', { libraryId: LIBRARY })
  const licenses = new P.Commerce.Licenses()
  licenses.creationIds = new P.Commerce.EntryLicenses([[EXPERIENCE, new P.Commerce.License()]])
  const creator = P.Auth.Creator.GroupId(new P.Id.GroupId(5))
  const commerce = useCommerceStore()
  commerce.setLibrary(new P.Commerce.Library({ id: LIBRARY, creator, licenses }))
  commerce.initialized = true

  const profile = new P.Account.Profile({ name: new P.Common.Name('Me') })
  const groups = new P.Account.Groups()
  for (const id of [1, 2, 3, 4, 5, 6]) groups.set(new P.Id.GroupId(id), new P.Account.GroupPreferences())
  useAccountStore().setAccount(new P.Account.Account({ id: ME, profile, groups }), null)
})

function addGroup(
  id: number,
  name: string,
  { owner = ME, state = P.Common.State.Active(), libraryId }: GroupFacts = {},
) {
  const group = buildDefaultGroup(owner, name, '', P.Common.Visibility.Public())
  group.profile!.state = state
  useGroupStore().setGroup(Object.assign(group, { id: new P.Id.GroupId(id), libraryId }))
}

test("excludes groups that are inactive, own the product or don't let the user buy", () => {
  expect(recipientOptions(product).map(({ label }) => label)).toEqual(['Alps', 'Me', 'Zoo'])
})

test.each([
  ['1', 'Buy Now20', [false, null]],
  ['3', 'Buy Now20', [true, 'You are not allowed to make this purchase.']],
  ['5', 'Owned20', null],
])('in group %s, the product shows %s', async (group, text, button) => {
  const routes = [{ path: '/groups/:group', component: {} }]
  const props = { product, close() {}, setContentView() {} }
  const { el, find } = await mount(PurchaseWidget, props, { path: `/groups/${group}`, routes, pinia })
  expect(el.textContent).toBe(text)
  const shown = find<HTMLButtonElement>('button')
  expect(shown && [shown.disabled, shown.getAttribute('aria-description')]).toEqual(button)
})

test('prefers the default wallet, unless it is inactive', () => {
  const wallet = (id: number, isActive = true) => ({ id, state: { isActive } }) as Wallet
  const account = useAccountStore().activeAccount!
  const group = useGroupStore().getGroup(1)!
  account.defaults.updateDefaultWalletId(2)
  account.defaults.updateGroupDefaultWalletId(group.id, 3)
  const wallets = [wallet(1), wallet(2), wallet(3, false)]
  const idFor = (recipient: Owner) => preferredWallet(wallets, recipient, account)?.id
  expect([idFor(account), idFor(group), preferredWallet([], group, account)]).toEqual([2, 1, null])
})
