import type { Ref } from 'vue'
import type { Visit } from '#client/navigation/routes.ts'
import { unbuilt } from '../../unbuilt.ts'

/** An element, the first that a selector finds, or, for null, the content of the tab container. */
export type ScrollTarget = string | Readonly<Ref<HTMLElement | null>> | null

/** `group:chat-group:12`: the page by its name and its parameters. */
export const scrollMemoryKey: (route: Pick<Visit, 'name' | 'params'>) => string = unbuilt
/** Brings a page back to where it was scrolled to. */
export const useScrollRestoration: (target: ScrollTarget, key?: string) => void = unbuilt
/** The same for a page that scrolls as a whole. */
export const usePageScrollRestoration: (target?: ScrollTarget) => void = unbuilt
