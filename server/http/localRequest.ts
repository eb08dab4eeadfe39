import type { IncomingMessage } from 'node:http'

/** Host names that always refer to this machine. The shell's own page has such a name, too. */
const LOOPBACK = /^(?:(?:[\w-]+\.)*localhost|127(?:\.\d+){3}|\[::1\])$/

const isLocal = (address: string) => URL.canParse(address) && LOOPBACK.test(new URL(address).hostname)

/**
 * Returns whether a request uses a local host name and doesn't come from a remote page. Otherwise, a remote page could
 * read all mails through a domain that resolves to this machine.
 */
export const isLocalRequest = ({ headers: { host, origin } }: IncomingMessage) =>
  isLocal(`http://${host}`) && (origin === undefined || isLocal(origin))
