import { createI18n } from 'vue-i18n'
import { actions } from './actions.ts'
import { modules } from './modules.ts'
import { routes } from './routes.ts'
import { common, forms, prompts, search, time } from './shared.ts'
import { screenReader } from './screenReader.ts'
import { terms } from './terms.ts'

/** Texts that are visible on screens. */
export const enUSMessages = { actions, common, forms, modules, prompts, routes, search, terms, time }
/**
 * All shared texts. `t('actions.create.item', { item })` returns one. A number after the key or the values selects the
 * plural.
 */
const texts = { ...enUSMessages, screenReader }

type KeysOf<Texts> = {
  [Name in keyof Texts & string]: Texts[Name] extends string ? Name : `${Name}.${KeysOf<Texts[Name]>}`
}[keyof Texts & string]
export type TextKey = KeysOf<typeof texts>
/** The part of a key between a path and an ending: `TextKeyIn<'terms', '.single'>` includes 'friend'. */
export type TextKeyIn<
  Path extends string,
  End extends string = '',
  Key extends string = TextKey,
> = Key extends `${Path}.${infer Name}${End}` ? Name : never

export const i18n = createI18n<false>({
  legacy: false,
  locale: 'en-US',
  fallbackLocale: 'en-US',
  messages: { 'en-US': texts },
})

type Values = Record<string, unknown>
type Translate = (key: TextKey, values?: Values | number, count?: number) => string
/** Returns the text of a key. It also works outside of components, since there is only one language. */
export const t: Translate = i18n.global.t as Translate
