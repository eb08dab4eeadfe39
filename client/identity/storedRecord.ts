import { readSecret } from './secrets.ts'

/** The members of a JSON object. One of another type than expected counts as missing. */
export function parseRecord(json: string | null) {
  const members = parse(json)
  if (!members) return null
  return {
    text: (name: string) => (typeof members[name] === 'string' ? members[name] : undefined),
    number: (name: string) => (typeof members[name] === 'number' ? members[name] : undefined),
  }
}

export const readRecord = (key: string) => parseRecord(readSecret(key))

/** Whether the vault still holds the session of this window, and not that of who signed in at another one since. */
export function isStillOurs() {
  const own = readRecord('requester')?.text('token')
  return ({ requester = '' }) => (requester ? parseRecord(requester)?.text('token') : undefined) === own
}

function parse(json: string | null): Record<string, unknown> | null {
  if (json === null) return null
  try {
    const record = JSON.parse(json)
    return typeof record === 'object' ? record : null
  } catch {
    // The parser's own message would quote the secret.
    console.error('A stored record is damaged.')
    return null
  }
}
