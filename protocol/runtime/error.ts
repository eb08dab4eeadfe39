/** Thrown when received bytes can't be decoded as the expected type. */
export class DecodingError extends Error {
  override name = 'DecodingError'
}
