import type { Ref } from 'vue'
import { unbuilt } from '../../unbuilt.ts'

/** Three dots that appear one by one, again and again. */
export const useEllipsis: () => { ellipsisCount: Readonly<Ref<number>>; startEllipsisInterval(): void } = unbuilt
