/** By what a browser and a system give themselves away. Some also name others: the first that fits counts. */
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

/** What a device is called until its owner names it, such as "Chrome on Linux". */
export function nameOfDevice(userAgent = '') {
  const [browser, system] = [find(BROWSERS, userAgent), find(SYSTEMS, userAgent)]
  return browser && system && `${browser} on ${system}`
}
