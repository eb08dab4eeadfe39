/** Maximum number of slow hashes at a time. The other threads stay free to read files. */
const AT_ONCE = 2

let running = 0
const waiting: (() => void)[] = []

/** Runs slow work as soon as fewer than `AT_ONCE` others are running. */
export async function inTurn<R>(work: () => Promise<R>) {
  if (running < AT_ONCE) running++
  else await new Promise<void>(start => waiting.push(start))
  try {
    return await work()
  } finally {
    const next = waiting.shift()
    if (next) next()
    else running--
  }
}
