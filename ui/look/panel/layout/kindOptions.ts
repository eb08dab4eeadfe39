import type { SelectMenuConfig } from '#ui/kit/forms/select.ts'

/** A select menu over the kinds of a union, by name, in the order of their labels. */
export const kindOptions = <Kind extends string>(labels: Record<Kind, string>): SelectMenuConfig<Kind> => ({
  options: Object.entries<string>(labels).map(([value, label]) => ({ label, value: value as Kind })),
})
