/** A whole number from `min` to `max`, both of which can come up. */
export const randomInt = (min: number, max: number) =>
  Math.floor(Math.random() * (Math.floor(max) - Math.ceil(min) + 1)) + Math.ceil(min)
