import type { Page } from 'playwright-core'

/** Returns functions that measure the CPU time and the memory of a page. */
export async function measure(page: Page) {
  const devtools = await page.context().newCDPSession(page)
  // Measures CPU time, which other programs on a busy machine hardly change.
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' })
  async function metrics() {
    const { metrics: all } = await devtools.send('Performance.getMetrics')
    return Object.fromEntries(all.map(({ name, value }) => [name, value])) as Record<string, number>
  }
  const round = (value: number) => Math.round(value * 100) / 100

  return {
    /** Navigates within the app without reloading the page. */
    go: (path: string) =>
      page.evaluate(to => {
        history.pushState({ ...history.state, position: history.state.position + 1 }, '', to)
        dispatchEvent(new PopStateEvent('popstate', { state: history.state }))
      }, path),

    /** Measures the elapsed time, the main thread's CPU time and the longest animation frame, in milliseconds. */
    async time(act: () => Promise<unknown>) {
      await page.evaluate(() => {
        const frames: number[] = []
        new PerformanceObserver(list => frames.push(...list.getEntries().map(({ duration }) => duration))).observe({
          type: 'long-animation-frame',
        })
        Object.assign(globalThis, { frames })
      })
      const before = await metrics()
      const start = performance.now()
      await act()
      const elapsed = performance.now() - start
      await page.waitForTimeout(500)
      const frames = await page.evaluate(() => (globalThis as unknown as { frames: number[] }).frames)
      const work = ((await metrics()).TaskDuration! - before.TaskDuration!) * 1000
      return { elapsed: Math.round(elapsed), work: Math.round(work), longestFrame: Math.round(Math.max(0, ...frames)) }
    },

    /** Measures the main thread's CPU time per step, in milliseconds. */
    async work(steps: number, act: () => Promise<unknown>) {
      const before = await metrics()
      await act()
      const after = await metrics()
      const each = (name: string) => round(((after[name]! - before[name]!) * 1000) / steps)
      return { work: each('TaskDuration'), script: each('ScriptDuration'), layout: each('LayoutDuration') }
    },

    /** Counts DOM nodes, event listeners and used heap after a garbage collection. */
    async memory() {
      await devtools.send('HeapProfiler.collectGarbage')
      const { Nodes, JSEventListeners, JSHeapUsedSize } = await metrics()
      return { elements: Nodes!, listeners: JSEventListeners!, megabytes: round(JSHeapUsedSize! / 2 ** 20) }
    },
  }
}
