import * as P from '#protocol'
import type { Handlers } from './handler.ts'

/** The GIFs of this server, with additional search terms. */
const gifs = {
  wave: 'hello hi hey bye goodbye welcome',
  cat: 'kitten animal pet meow',
  party: 'celebrate birthday congratulations hooray confetti',
  rocket: 'launch ship space start go',
  heart: 'love like thanks thank you',
  rain: 'weather sad cloud cry',
  dance: 'happy music fun',
  yes: 'agree ok okay good thumbs up',
  no: 'disagree nope bad thumbs down',
  coffee: 'morning tea break tired work',
  sun: 'weather summer good morning happy',
  ghost: 'halloween boo spooky scared',
}

export const searchCalls = {
  /** Returns the GIFs that match every word of the search. The beginning of a word is enough. */
  AggregateSearchGiphy({ search }) {
    const words = search?.value.toLowerCase().match(/\p{L}+/gu) ?? []
    const ids = Object.entries(gifs)
      .filter(([id, about]) => words.every(word => ` ${id} ${about}`.includes(` ${word}`)))
      .map(([id]) => new P.Aggregate.GiphyId(id))
    return new P.Aggregate.SearchGiphyOutput({ ids: new P.Aggregate.GiphyIds(ids) })
  },
} satisfies Partial<Handlers>
