import { provideScreenDialogs } from '#ui/kit/overlay/screenDialogs.ts'

/** Registers the dialogs of the screens that components of the kit can open. */
export const connectScreenDialogs = () =>
  provideScreenDialogs({
    profileCard: () => import('#ui/screens/social/profile/ProfileCard.vue'),
    groupInvitation: () => import('#ui/screens/social/group/GroupInvitationPrompt.vue'),
  })
