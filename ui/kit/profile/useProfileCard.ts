import { useAppLayoutStore } from '../base/appLayout.ts'
import { fetchScreenDialog } from '../overlay/screenDialogs.ts'
import type { AnyProfile } from './anyProfile.ts'

/** Opens the card that shows a profile. */
export function useProfileCard() {
  const { setOverlay } = useAppLayoutStore()
  return {
    async viewProfileCard(profile: AnyProfile) {
      // The last argument prevents a second card after a double click.
      setOverlay(await fetchScreenDialog('profileCard'), { profile }, profile)
    },
  }
}
