import { capitalize, separateWords, type Words } from '#client/util/text.ts'

const REGULAR =
  'account block catalog chat color component device document drive element emoji event experience experienceList feature field friend group groupList import input kit link notebook order play post product profile reactable rule role schema shape structure tagList task taskList type variant version wallet workspace'
const COUNTED = 'asset attachment member note palette player message notification result screen step tag'

const term = (single: string, plural = `${single}s`) => ({ single, plural, quantified: `${single} | ${plural}` })
const counted = (single: string, plural = `${single}s`) => ({
  ...term(single, plural),
  quantifiedWithCount: `{count} ${single} | {count} ${plural}`,
})
const each = <Keys extends string, T>(keys: Keys, build: (single: string) => T) =>
  Object.fromEntries(keys.split(' ').map(key => [key, build(separateWords(capitalize(key)))])) as Record<Words<Keys>, T>

/** Names of the product's concepts. */
export const terms = {
  ...each(REGULAR, term),
  ...each(COUNTED, counted),
  coins: counted('Coin'),
  data: term('Data', 'Data'),
  favorite: 'Favorites',
  gallery: counted('Gallery', 'Galleries'),
  glossary: counted('Glossary', 'Glossaries'),
  invite: term('Invitation'),
  library: term('Library', 'Libraries'),
  taskColumn: term('Column'),
}
