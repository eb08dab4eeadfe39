/** Maximum number of slow hashes at a time. The other threads stay free to read files. */
const MAX_CONCURRENT = 2

let running = 0
const waiting: (() => void)[] = []

/** Runs slow work as soon as fewer than `MAX_CONCURRENT` others are running. */
export async function runLimited<R>(work: () => Promise<R>) {
  if (running < MAX_CONCURRENT) running++
  else await new Promise<void>(start => waiting.push(start))
  try {
    return await work()
  } finally {
    const next = waiting.shift()
    if (next) next()
    else running--
  }
}
