import { computed, type InjectionKey, inject, provide, ref } from 'vue'

type UploadTracker = ReturnType<typeof provideUploadTracker>
const UPLOAD_CONTEXT_KEY: InjectionKey<UploadTracker> = Symbol('uploads of an editor')

/** Tracks whether pictures of this editor are still uploading. */
export function provideUploadTracker() {
  const running = ref(0)
  const tracker = {
    waitingOnUploads: computed(() => running.value > 0),
    onBeginUploading: () => void running.value++,
    onFinishUploading: () => void running.value--,
  }
  provide(UPLOAD_CONTEXT_KEY, tracker)
  return tracker
}
export const injectUploadTracker = () => inject(UPLOAD_CONTEXT_KEY, null)
