/** Node 20 has no socket client of its own. */
export { WebSocket as LibrarySocket } from 'ws'
