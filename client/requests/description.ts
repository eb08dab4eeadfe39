import * as P from '#protocol'
import { isBlank } from '../util/text.ts'

/** Returns undefined for a blank description, so that it isn't sent. */
export const descriptionOf = (text?: string | null) => (isBlank(text) ? undefined : new P.Common.Description(text))
