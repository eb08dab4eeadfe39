import { unbuilt } from '../../unbuilt.ts'

/** "5 minutes ago". What is older than a day can be left without a text. */
export const timeSince: (date: Date | null, now: Date, options?: { allowMoreThan24Hours?: boolean }) => string = unbuilt
