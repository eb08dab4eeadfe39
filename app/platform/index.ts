/** The engine that draws the windows. Another one is another folder, and another line here. */
export * from './platform.ts'
export { openChromium as openPlatform } from './chromium/engine.ts'
