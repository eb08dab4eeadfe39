import type { Ref } from 'vue'
import { unbuilt } from '../../unbuilt.ts'

/** The notifications about an entity count as read once its element is seen. */
export const useEntityNotificationTracking: (
  entity: Readonly<Ref<object | null | undefined>>,
  element: Readonly<Ref<HTMLElement | null>>,
) => void = unbuilt
