/** Stands for what is not built yet. This file goes when nobody calls it any more. */
export function unbuilt(): never {
  throw new Error('Not built yet')
}
