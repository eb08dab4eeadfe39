import { createI18n } from 'vue-i18n'
import { actions } from './actions.ts'
import { modules } from './modules.ts'
import { routes } from './routes.ts'
import { common, forms, prompts, search, time } from './shared.ts'
import { terms } from './terms.ts'

type Texts = { [name: string]: string | Texts }

/** Every shared text. `t('actions.create.item', { item })` gives one; a number after the key or the values chooses the plural. */
export const enUSMessages: Texts = { actions, common, forms, modules, prompts, routes, search, terms, time }

export const i18n = createI18n<false>({
  legacy: false,
  locale: 'en-US',
  fallbackLocale: 'en-US',
  messages: { 'en-US': enUSMessages },
})

type Values = Record<string, unknown>
interface Translate {
  (key: string, count?: number): string
  (key: string, values: Values, count?: number): string
}
/** The text of a key. It serves components and plain code alike: there is one language. */
export const t: Translate = i18n.global.t as Translate
