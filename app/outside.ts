const PROTOCOLS = ['http:', 'https:', 'mailto:']

/** The address in the form that may leave for the system's browser; null for any other. */
export function outsideAddress(address: string, ownOrigin: string) {
  if (!URL.canParse(address)) return null
  const { protocol, origin, href } = new URL(address)
  return PROTOCOLS.includes(protocol) && origin !== ownOrigin ? href : null
}
