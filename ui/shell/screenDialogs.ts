import { provideScreenDialogs } from '#ui/kit/overlay/screenDialogs.ts'

/** What the kit opens of the screens. */
export const connectScreenDialogs = () =>
  provideScreenDialogs({
    profileCard: () => import('#ui/screens/social/profile/ProfileCard.vue'),
    groupInvitation: () => import('#ui/screens/social/group/GroupInvitationPrompt.vue'),
  })
