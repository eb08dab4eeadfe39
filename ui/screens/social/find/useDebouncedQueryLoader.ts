import { useDebounceFn } from '@vueuse/core'
import { type Ref, ref, shallowRef, watch } from 'vue'
import { describeError } from '#ui/kit/base/errors.ts'

/** Loads the results for a query once the user stops typing. Responses to earlier queries are ignored. */
export function useDebouncedQueryLoader<T>(query: Readonly<Ref<string>>, load: (text: string) => Promise<T[]>) {
  const results = shallowRef<T[]>([])
  const loading = ref(false)
  const loadError = ref<string | null>(null)

  const run = useDebounceFn(async (text: string) => {
    const isCurrent = () => text === query.value
    results.value = []
    loadError.value = null
    try {
      const found = text.trim() ? await load(text) : []
      if (isCurrent()) results.value = found
    } catch (error) {
      if (isCurrent()) loadError.value = describeError(error)
    }
    if (isCurrent()) loading.value = false
  })
  watch(
    query,
    text => {
      loading.value = true
      run(text)
    },
    { immediate: true },
  )
  return { results, loading, loadError }
}
