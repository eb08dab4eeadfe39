import { readSecret } from './secrets.ts'

/** Returns functions that read the members of a JSON object. A member of an unexpected type counts as missing. */
export function parseRecord(json: string | null) {
  const members = parse(json)
  if (!members) return null
  return {
    text: (name: string) => (typeof members[name] === 'string' ? members[name] : undefined),
    number: (name: string) => (typeof members[name] === 'number' ? members[name] : undefined),
  }
}

export const readRecord = (key: string) => parseRecord(readSecret(key))

/** Returns a check whether the vault still contains this window's session, not a later one from another window. */
export function createSessionCheck() {
  const own = readRecord('requester')?.text('token')
  return ({ requester = '' }) => (requester ? parseRecord(requester)?.text('token') : undefined) === own
}

function parse(json: string | null): Record<string, unknown> | null {
  if (json === null) return null
  try {
    const record = JSON.parse(json)
    return typeof record === 'object' ? record : null
  } catch {
    // Don't log the parser's message, since it quotes the secret.
    console.error('A stored record is damaged.')
    return null
  }
}
