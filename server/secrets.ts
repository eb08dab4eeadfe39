import { createHash, randomBytes, scrypt, scryptSync, timingSafeEqual } from 'node:crypto'

const BYTES = 32
/** The digest of a password, as clients send it: 32 bytes in Base64. */
const DIGEST = /^[A-Za-z0-9+/]{43}=$/

export const isDigest = (text = '') => DIGEST.test(text)

export const newToken = () => randomBytes(BYTES).toString('base64url')
/** Returns the hash of a token. A fast hash is enough, since tokens are long and random. */
export const hashToken = (token: string) => createHash('sha256').update(token).digest('base64')

export function equalInConstantTime(a = '', b = '') {
  const [left, right] = [Buffer.from(a), Buffer.from(b)]
  return left.length === right.length && left.length > 0 && timingSafeEqual(left, right)
}

const newSalt = () => randomBytes(16).toString('base64')
const join = (salt: string, hash: Buffer) => `${salt}:${hash.toString('base64')}`

/** Returns a slow hash of a password's digest. Uses the salt of the hash `known`, or a new one. */
export function slowHash(digest: string, known = newSalt()) {
  const salt = known.split(':')[0]!
  return new Promise<string>((resolve, reject) =>
    scrypt(digest, salt, BYTES, (error, hash) => (error ? reject(error) : resolve(join(salt, hash)))),
  )
}

/** Like `slowHash`, but blocks the whole server. Only for the seed. */
export function slowHashNow(digest: string, salt = newSalt()) {
  return join(salt, scryptSync(digest, salt, BYTES))
}
