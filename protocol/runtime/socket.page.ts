/** A page brings its own socket client and needs no library. */
export const LibrarySocket = undefined
