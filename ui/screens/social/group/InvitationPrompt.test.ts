import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import * as P from '#protocol'
import { GroupProfile } from '#client/model/group/profile.ts'
import { mount, translate } from '#ui/testing.ts'
import InvitationPrompt from './InvitationPrompt.vue'

test('shows a spinner in the pressed button, even if the browser has translated it', async () => {
  const send = () => new Promise<void>(() => {})
  const profile = new GroupProfile(new P.Id.GroupId(2), new P.Group.Profile({}))
  const { find } = await mount(InvitationPrompt, { profile, onAccept: send, onDecline: send })
  const accept = find('[title=Accept]')!
  translate(accept)
  accept.click()
  await nextTick()
  expect(accept.querySelector('.spinner')).toBeTruthy()
})
