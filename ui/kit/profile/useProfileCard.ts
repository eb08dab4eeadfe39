import { useAppLayoutStore } from '../base/appLayout.ts'
import type { AnyProfile } from './anyProfile.ts'

/** Opens the card that shows a profile. */
export function useProfileCard() {
  const { setOverlay } = useAppLayoutStore()
  return {
    async viewProfileCard(profile: AnyProfile) {
      const { ProfilePageDialog, handlerFor } = await import('#ui/screens/social/profileCard.ts')
      // A double click opens one card.
      setOverlay(ProfilePageDialog, { profile, hasFooter: true, handler: handlerFor(profile) }, profile)
    },
  }
}
