import type * as P from '#protocol'

/** The colour as CSS has it. */
export function lookColorToCSS({ red, green, blue, opacity }: P.Look.Color) {
  const parts = `${red.value}, ${green.value}, ${blue.value}`
  return opacity.value === 100 ? `rgb(${parts})` : `rgba(${parts}, ${opacity.value / 100})`
}
export const lookColorsEqual = (a: P.Look.Color, b: P.Look.Color) =>
  (['red', 'green', 'blue', 'opacity'] as const).every(part => a[part].value === b[part].value)
