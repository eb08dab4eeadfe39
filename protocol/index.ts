/** Entry point of the wire protocol: all namespaces, the runtime, the connection and the calls. */
export * as TorvelRuntime from './runtime/index.ts'
export * from './types/index.ts'
export { Header, HeaderRole, readFrame, writeFrame } from './runtime/header.ts'
export {
  close,
  connect,
  isConnected,
  isConnecting,
  lastReceivedAt,
  registerCall,
  setResponseTimeout,
} from './runtime/connection.ts'
export { CallResultKind, CONNECTION_CLOSED, TransactionCounter } from './runtime/calls.ts'
export type { CallResult } from './runtime/calls.ts'
export * from './calls/index.ts'
