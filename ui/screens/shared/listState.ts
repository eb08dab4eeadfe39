type ListState = 'signedOut' | 'loading' | 'failed' | 'empty' | 'nothingFound' | 'list'

export interface ListStateInput {
  signedOut?: boolean
  loading?: boolean
  error?: string | null
  /** Number of entries before the search. If it's 0, the list counts as empty, even with a query. */
  total?: number
  query?: string
  /** Number of entries after the search. */
  shown: number
}

/** Returns whether to show the list or which message to show in its place. */
export function listStateOf({ signedOut, loading, error, total, query, shown }: ListStateInput): ListState {
  if (signedOut) return 'signedOut'
  if (loading) return 'loading'
  if (error) return 'failed'
  if (total === 0) return 'empty'
  if (shown > 0) return 'list'
  return query ? 'nothingFound' : 'empty'
}
