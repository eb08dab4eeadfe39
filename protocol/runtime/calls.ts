export { call, stream } from './connection.ts'
