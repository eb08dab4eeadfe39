import { nextTick, onBeforeUnmount, onMounted, onScopeDispose, type Ref, watch } from 'vue'
import { type NavigationGuard, useRoute, useRouter } from 'vue-router'
import type { Visit } from '#client/navigation/routes.ts'

/** An element, the first that a selector finds, or, for null, the content of the tab container. */
type ScrollTarget = string | Readonly<Ref<HTMLElement | null>> | null

/** In a narrow window, the page that was left is still there while it slides away. */
const TAB_CONTENT = '.tab-container__content-wrapper:not([class*="-leave-active"] *)'

const find = (target: ScrollTarget) =>
  target === null || typeof target === 'string'
    ? document.querySelector<HTMLElement>(target ?? TAB_CONTENT)
    : target.value

/** `group:chat-group:12`: the page by its name and its parameters. */
export const scrollMemoryKey = ({ name, params }: Pick<Visit, 'name' | 'params'>) =>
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
    // somebody else's entry: the page starts at its top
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

/** Runs just before the page changes: then it is laid out already, and reading a position costs nothing. */
function useNavigationGuard(guard: NavigationGuard) {
  onScopeDispose(useRouter().beforeResolve(guard))
}

/** Brings a page back to where it was scrolled to. */
export function useScrollRestoration(target: ScrollTarget, key?: string) {
  const route = useRoute()
  /** The key of the page that is shown: when the page is taken away, the route is the next page's already. */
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

/** Brings a page that scrolls as a whole back to where it was. */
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
