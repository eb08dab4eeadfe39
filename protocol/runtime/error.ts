/** Thrown when received bytes do not hold the value that is read from them. */
export class DecodingError extends Error {
  override name = 'DecodingError'
}
