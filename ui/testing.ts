import { createPinia, type Pinia, setActivePinia } from 'pinia'
import { type Component, createApp, h, nextTick, shallowReactive } from 'vue'
import { createMemoryHistory, createRouter, type RouteRecordRaw } from 'vue-router'
import { onTestFinished } from 'vitest'
import { provideRouter } from '#client/navigation/router.ts'
import { OVERLAY_LAYER_ID, TOOLTIP_LAYER_ID } from './kit/base/layers.ts'
import { useRepeatGuard } from './kit/base/useRepeatGuard.ts'
import { i18n } from './kit/i18n/i18n.ts'

type Slots = Record<string, (values: any) => unknown>
interface Options {
  slots?: Slots
  /** Path of the current page. Without `routes`, every path is valid. */
  path?: string
  routes?: RouteRecordRaw[]
  pinia?: Pinia
}
const ANYWHERE: RouteRecordRaw[] = [{ path: '/:any(.*)*', name: 'anywhere', component: { render: () => null } }]

/**
 * Mounts a component until the end of the test. Pass listeners as `onNAME`, and change properties with `set`. `root`
 * also contains the layers for popovers and tooltips.
 */
export async function mount(component: Component, props: Record<string, unknown> = {}, options: Options = {}) {
  const { slots = {}, path = '/', routes = ANYWHERE, pinia = createPinia() } = options
  setActivePinia(pinia)
  const router = createRouter({ history: createMemoryHistory(), routes })
  provideRouter(router)
  await router.push(path)

  const root = document.createElement('div')
  root.className = 'app'
  root.innerHTML = `<div></div>${[OVERLAY_LAYER_ID, TOOLTIP_LAYER_ID].map(id => `<div id="${id}" aria-live="off"></div>`).join('')}`
  document.body.append(root)
  const given = shallowReactive({ ...props })
  const app = createApp({ setup: useRepeatGuard, render: () => h(component, given, slots) })
    .use(pinia)
    .use(router)
    .use(i18n)
  app.mount(root.firstElementChild!)
  onTestFinished(() => {
    app.unmount()
    root.remove()
  })
  await nextTick()
  return {
    root,
    el: root.firstElementChild!.firstElementChild as HTMLElement,
    router,
    find: <E extends HTMLElement = HTMLElement>(selector: string) => root.querySelector<E>(selector),
    async set(changes: Record<string, unknown>) {
      Object.assign(given, changes)
      await nextTick()
    },
  }
}

/** Replaces the first text node of an element, as browsers do when they translate a page. */
export function translate(el: Element) {
  const isWord = ({ textContent }: Node) => (textContent!.trim() ? NodeFilter.FILTER_ACCEPT : NodeFilter.FILTER_SKIP)
  const word = document.createTreeWalker(el, NodeFilter.SHOW_TEXT, isWord).nextNode() as Text
  const translated = document.createElement('font')
  translated.textContent = word.data
  word.replaceWith(translated)
}
