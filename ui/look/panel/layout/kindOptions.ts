import type { SelectMenuConfig } from '#ui/kit/forms/select.ts'

/** Creates a select menu for the kinds of a union, in the order of their labels. */
export const kindOptions = <Kind extends string>(labels: Record<Kind, string>): SelectMenuConfig<Kind> => ({
  options: Object.entries<string>(labels).map(([value, label]) => ({ label, value: value as Kind })),
})
