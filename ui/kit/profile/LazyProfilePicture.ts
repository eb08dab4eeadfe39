import { defineAsyncComponent } from 'vue'
import ProfilePictureGhost from './ProfilePictureGhost.vue'

/** `ProfilePicture`, loaded when the first one is shown. */
export const LazyProfilePicture = defineAsyncComponent({
  loader: () => import('./ProfilePicture.vue'),
  loadingComponent: ProfilePictureGhost,
  delay: 0,
  suspensible: false,
})
