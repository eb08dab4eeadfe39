import { computed, type Ref, watchEffect } from 'vue'
import { useRoute } from 'vue-router'
import { t } from '#ui/kit/i18n/i18n.ts'

/** Returns the current route and the name of its page. */
export function useRouteName() {
  const route = useRoute()
  const routeName = computed(() => {
    const name = route.meta.getName
    return typeof name === 'function' ? name(t) : (name ?? '')
  })
  return { route, routeName }
}

/** Keeps the title of the window up to date. */
export function usePageTitle(name: Readonly<Ref<string>>, { prefix = '', suffix = '' } = {}) {
  const pageTitle = computed(() => (name.value ? `${prefix}${name.value}${suffix} | Mirevo` : 'Mirevo'))
  watchEffect(() => {
    document.title = pageTitle.value
  })
  return { pageTitle }
}
