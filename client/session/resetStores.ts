import { LAST_ROUTE_KEY } from '../navigation/start.ts'
import { useAccountStore } from '../stores/account.ts'
import { useAlertStore } from '../stores/alert.ts'
import { useAssetStore } from '../stores/asset.ts'
import { useAuthStore } from '../stores/auth.ts'
import { useChatStore } from '../stores/chat.ts'
import { useCommerceStore } from '../stores/commerce.ts'
import { useDeviceStore } from '../stores/device.ts'
import { useDraftStore } from '../stores/draft.ts'
import { useEventStore } from '../stores/event.ts'
import { useExperienceStore } from '../stores/experience.ts'
import { useFeaturesStore } from '../stores/features.ts'
import { useGalleryStore } from '../stores/gallery.ts'
import { useGroupStore } from '../stores/group.ts'
import { useInitializationStore } from '../stores/initialization.ts'
import { useModerationStore } from '../stores/moderation.ts'
import { useNotificationStore } from '../stores/notification.ts'
import { usePreferencesStore } from '../stores/preferences.ts'
import { useReactablesStore } from '../stores/reactables.ts'
import { useStructureStore } from '../stores/structure.ts'
import { pageStorage } from '../util/stored.ts'

/** Empties what belongs to a session, before another one begins. */
export function resetStores() {
  const stores = [
    useAccountStore,
    useAlertStore,
    useAssetStore,
    useAuthStore,
    useChatStore,
    useCommerceStore,
    useExperienceStore,
    useDeviceStore,
    useReactablesStore,
    useGroupStore,
    useInitializationStore,
    useModerationStore,
    useNotificationStore,
    usePreferencesStore,
    useStructureStore,
  ]
  for (const useStore of stores) useStore().$reset()
}

/** Leaves the next user of the page nothing of the one who signed out. */
export function clearTraces() {
  for (const useStore of [useDraftStore, useEventStore, useFeaturesStore, useGalleryStore]) useStore().$reset()
  pageStorage.remove(LAST_ROUTE_KEY)
}
