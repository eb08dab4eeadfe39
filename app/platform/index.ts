/** Selects the engine that shows the windows. Each engine has its own folder. */
export * from './platform.ts'
export { openChromium as openPlatform } from './chromium/engine.ts'
