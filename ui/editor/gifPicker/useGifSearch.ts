import { useDebounceFn } from '@vueuse/core'
import { ref, watch } from 'vue'
import * as P from '#protocol'
import { useSubmission } from '#ui/kit/forms/useSubmission.ts'
import { read } from '#client/requests/retry.ts'

/** Searches while the user types, and ignores responses to earlier search texts. */
export function useGifSearch() {
  const search = ref('')
  const slugs = ref<string[]>([])
  const searching = ref(false)
  const { submit } = useSubmission({ alertOnError: true })

  const run = useDebounceFn(async () => {
    const text = search.value
    if (!text) return
    await submit(async () => {
      const { ids } = await read(
        P.AggregateSearchGiphy,
        new P.Aggregate.SearchGiphyInput({ search: new P.TorvelRuntime.TorvelString(text) }),
      )
      if (text === search.value) slugs.value = ids?.values.map(({ value }) => value) ?? []
    })
    if (text === search.value) searching.value = false
  })
  watch(
    search,
    text => {
      searching.value = text !== ''
      if (text) run()
      else slugs.value = []
    },
    { flush: 'sync' },
  )
  return { search, slugs, searching }
}
