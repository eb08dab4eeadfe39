/** Browsers have their own WebSocket, so they need no library. */
export const LibrarySocket = undefined
