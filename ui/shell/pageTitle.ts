import { computed, type Ref, watchEffect } from 'vue'
import { useRoute } from 'vue-router'
import { t } from '#ui/kit/i18n/i18n.ts'

/** The name that the current page goes by. */
export function useRouteName() {
  const route = useRoute()
  const routeName = computed(() => {
    const name = route.meta.getName
    return typeof name === 'function' ? name(t) : (name ?? '')
  })
  return { route, routeName }
}

/** Keeps the window's title. */
export function usePageTitle(name: Readonly<Ref<string>>, { prefix = '', suffix = '' } = {}) {
  const pageTitle = computed(() => (name.value ? `${prefix}${name.value}${suffix} | Mirevo` : 'Mirevo'))
  watchEffect(() => {
    document.title = pageTitle.value
  })
  return { pageTitle }
}
