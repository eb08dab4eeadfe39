/** The one face of the wire protocol: every namespace under its name, the runtime, the connection and the calls. */
export * as TorvelRuntime from './runtime/index.ts'
export * from './types/index.ts'
