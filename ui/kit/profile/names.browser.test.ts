import '#ui/styles/index.css'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { AccountProfile } from '#client/model/account/profile.ts'
import { mount } from '#ui/testing.ts'
import ProfileName from './ProfileName.vue'

test.each(['Maximilian von Steinberg', 'عبد الرحمن بن محمد الخوارزمي'])(
  'shows the beginning of %s if there is too little space',
  async name => {
    const profile = new AccountProfile(1, new P.Account.Profile({ name: new P.Common.Name(name) }))
    const { el, find } = await mount(ProfileName, { profile })
    el.style.width = '6rem'
    const beginning = document.createRange()
    beginning.setEnd(find('.profile-name')!.firstChild!, 3)
    const [shown, box] = [beginning.getBoundingClientRect(), el.getBoundingClientRect()]
    expect([shown.left >= box.left, shown.right <= box.right]).toEqual([true, true])
  },
)
