import { unbuilt } from '../unbuilt.ts'
import type { RouterPlugin } from './plugins.ts'

/** Keeps pages from being opened by who may not see them. */
export const RedirectionPlugin: RouterPlugin = { name: 'RedirectionPlugin', onBeforeRouting: unbuilt }
