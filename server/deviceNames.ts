/**
 * Names of browsers and systems, keyed by their identifier in the user agent. A user agent may contain several
 * identifiers, so the first match counts.
 */
const BROWSERS = { Edg: 'Edge', Firefox: 'Firefox', Chrome: 'Chrome', Safari: 'Safari' }
const SYSTEMS = {
  iPhone: 'iPhone',
  iPad: 'iPad',
  Android: 'Android',
  Windows: 'Windows',
  Macintosh: 'Mac',
  CrOS: 'Chromebook',
  Linux: 'Linux',
}
const find = (names: Record<string, string>, userAgent: string) =>
  Object.entries(names).find(([sign]) => userAgent.includes(sign))?.[1]

/** Returns the default name of a device, such as "Chrome on Linux". */
export function nameOfDevice(userAgent = '') {
  const [browser, system] = [find(BROWSERS, userAgent), find(SYSTEMS, userAgent)]
  return browser && system && `${browser} on ${system}`
}
