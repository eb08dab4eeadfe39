import * as P from '#protocol'
import { isBlank } from '../util/text.ts'

/** A description that was left blank is not sent. */
export const descriptionOf = (text?: string | null) => (isBlank(text) ? undefined : new P.Common.Description(text))
