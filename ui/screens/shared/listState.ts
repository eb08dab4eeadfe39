type ListStage = 'signedOut' | 'loading' | 'failed' | 'empty' | 'nothingFound' | 'list'

export interface ListFacts {
  signedOut?: boolean
  loading?: boolean
  error?: string | null
  /** How many there are before the search; when given, having none at all is told before finding none. */
  total?: number
  query?: string
  /** How many are left to show. */
  shown: number
}

/** What a list says, or that it shows its entries. */
export function listStage({ signedOut, loading, error, total, query, shown }: ListFacts): ListStage {
  if (signedOut) return 'signedOut'
  if (loading) return 'loading'
  if (error) return 'failed'
  if (total === 0) return 'empty'
  if (shown > 0) return 'list'
  return query ? 'nothingFound' : 'empty'
}
