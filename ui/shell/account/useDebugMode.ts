import type { ComputedRef } from 'vue'
import { unbuilt } from '../../unbuilt.ts'

/** Whether the active account sees the developer page. */
export const useDebugMode: () => { isDebugMode: ComputedRef<boolean> } = unbuilt
