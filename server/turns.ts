/** Slow hashes at a time: the machine's other threads go on reading files. */
const AT_ONCE = 2

let running = 0
const waiting: (() => void)[] = []

/** Does slow work once it is its turn. */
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
