import { nextTick, onBeforeUnmount, onMounted, onScopeDispose, type Ref, watch } from 'vue'
import { type NavigationGuard, useRoute, useRouter } from 'vue-router'
import type { VisitedRoute } from '#client/navigation/routes.ts'

/** The scrolling element, a selector for it, or null for the content of the tab container. */
type ScrollTarget = string | Readonly<Ref<HTMLElement | null>> | null

/** Excludes the previous page, which still exists during its transition in a narrow window. */
const TAB_CONTENT = '.tab-container__content-wrapper:not([class*="-leave-active"] *)'

const find = (target: ScrollTarget) =>
  target === null || typeof target === 'string'
    ? document.querySelector<HTMLElement>(target ?? TAB_CONTENT)
    : target.value

/** Returns the storage key of a page, made of its route name and parameters, such as `group:chat-group:12`. */
export const scrollMemoryKey = ({ name, params }: Pick<VisitedRoute, 'name' | 'params'>) =>
  typeof name === 'string'
    ? [name, ...Object.entries(params).map(([parameter, value]) => `${parameter}:${[value].flat().join(',')}`)].join(
        '-',
      )
    : ''

function readPosition(key: string) {
  let stored: Record<string, unknown> | null = null
  try {
    stored = JSON.parse(sessionStorage.getItem(key) ?? 'null')
  } catch {
    // The entry isn't valid, so the page starts at its top.
  }
  const offset = (value: unknown) => (typeof value === 'number' ? value : 0)
  return { top: offset(stored?.top), left: offset(stored?.left) }
}
function savePosition(target: ScrollTarget, key: string) {
  const el = find(target)
  if (el) sessionStorage.setItem(key, JSON.stringify({ top: el.scrollTop, left: el.scrollLeft }))
}
const restorePosition = (target: ScrollTarget, key: string) =>
  find(target)?.scrollTo({ ...readPosition(key), behavior: 'instant' })

/** Runs a guard just before the page changes. Its layout is complete then, so reading a position is cheap. */
function useNavigationGuard(guard: NavigationGuard) {
  onScopeDispose(useRouter().beforeResolve(guard))
}

/** Restores the scroll position of a page. */
export function useScrollRestoration(target: ScrollTarget, key?: string) {
  const route = useRoute()
  /** Storage key of the current page. When the page is unmounted, the route is already that of the next page. */
  let shown = ''
  let again: ReturnType<typeof setTimeout> | undefined
  let isSaved = false
  function save() {
    savePosition(target, shown)
    isSaved = true
  }

  async function restore() {
    shown = key ?? scrollMemoryKey(route)
    isSaved = false
    await nextTick()
    restorePosition(target, shown)
    clearTimeout(again)
    again = setTimeout(() => restorePosition(target, shown), 25)
  }
  onMounted(restore)
  watch(() => route.path, restore)
  useNavigationGuard(save)
  onBeforeUnmount(() => {
    if (!isSaved) save()
    clearTimeout(again)
  })
}

/** Restores the scroll position of a page that scrolls as a whole. */
export function usePageScrollRestoration(target: ScrollTarget = null) {
  const route = useRoute()
  async function restore() {
    await nextTick()
    restorePosition(target, scrollMemoryKey(route))
  }
  onMounted(restore)
  watch(() => route.path, restore)
  useNavigationGuard((to, from) => {
    if (to.name !== from.name) savePosition(target, scrollMemoryKey(from))
  })
}
