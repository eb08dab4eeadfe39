const PROTOCOLS = ['http:', 'https:', 'mailto:']

/** Returns the normalized address if it may be opened in the system's browser, otherwise null. */
export function outsideAddress(address: string, ownOrigin: string) {
  if (!URL.canParse(address)) return null
  const { protocol, origin, href } = new URL(address)
  return PROTOCOLS.includes(protocol) && origin !== ownOrigin ? href : null
}
