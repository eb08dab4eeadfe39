import { createI18n } from 'vue-i18n'
import { actions } from './actions.ts'
import { modules } from './modules.ts'
import { routes } from './routes.ts'
import { common, forms, prompts, search, time } from './shared.ts'
import { spoken } from './spoken.ts'
import { terms } from './terms.ts'

/** What the screens say. */
export const enUSMessages = { actions, common, forms, modules, prompts, routes, search, terms, time }
/** Every shared text. `t('actions.create.item', { item })` gives one; a number after the key or the values chooses the plural. */
const texts = { ...enUSMessages, spoken }

type KeysOf<Texts> = {
  [Name in keyof Texts & string]: Texts[Name] extends string ? Name : `${Name}.${KeysOf<Texts[Name]>}`
}[keyof Texts & string]
export type TextKey = KeysOf<typeof texts>
/** What can stand between a path and an end: `friend` is one of `<'terms', '.single'>`. */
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
/** The text of a key. It serves components and plain code alike: there is one language. */
export const t: Translate = i18n.global.t as Translate
