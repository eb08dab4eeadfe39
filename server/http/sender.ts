import type { IncomingMessage } from 'node:http'

/** Names that lead nowhere but to this machine. The shell's own page has one, too. */
const LOOPBACK = /^(?:(?:[\w-]+\.)*localhost|127(?:\.\d+){3}|\[::1\])$/

const isLocal = (address: string) => URL.canParse(address) && LOOPBACK.test(new URL(address).hostname)

/**
 * Whether a request asks for this machine and comes from no page of another one. A page elsewhere could otherwise read
 * everybody's mail through a name of its own that leads here.
 */
export const isFromHere = ({ headers: { host, origin } }: IncomingMessage) =>
  isLocal(`http://${host}`) && (origin === undefined || isLocal(origin))
