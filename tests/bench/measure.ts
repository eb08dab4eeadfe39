import type { Page } from 'playwright-core'

/** What a page costs the browser, in milliseconds. */
export async function measure(page: Page) {
  const devtools = await page.context().newCDPSession(page)
  // Time on the processor, so that a busy machine changes little.
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' })
  async function metrics() {
    const { metrics: all } = await devtools.send('Performance.getMetrics')
    return Object.fromEntries(all.map(({ name, value }) => [name, value])) as Record<string, number>
  }
  const round = (value: number) => Math.round(value * 100) / 100

  return {
    /** Follows a link without loading the page again. */
    go: (path: string) =>
      page.evaluate(to => {
        history.pushState({ ...history.state, position: history.state.position + 1 }, '', to)
        dispatchEvent(new PopStateEvent('popstate', { state: history.state }))
      }, path),

    /** How long something takes, how much of it the page works, and the longest time without a new picture. */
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
      const total = performance.now() - start
      await page.waitForTimeout(500)
      const frames = await page.evaluate(() => (globalThis as unknown as { frames: number[] }).frames)
      const work = ((await metrics()).TaskDuration! - before.TaskDuration!) * 1000
      return { total: Math.round(total), work: Math.round(work), stall: Math.round(Math.max(0, ...frames)) }
    },

    /** What the main thread does for each of several equal steps. */
    async work(steps: number, act: () => Promise<unknown>) {
      const before = await metrics()
      await act()
      const after = await metrics()
      const each = (name: string) => round(((after[name]! - before[name]!) * 1000) / steps)
      return { work: each('TaskDuration'), script: each('ScriptDuration'), layout: each('LayoutDuration') }
    },

    /** What is in memory once nothing unused is left there. */
    async contents() {
      await devtools.send('HeapProfiler.collectGarbage')
      const { Nodes, JSEventListeners, JSHeapUsedSize } = await metrics()
      return { elements: Nodes!, listeners: JSEventListeners!, megabytes: round(JSHeapUsedSize! / 2 ** 20) }
    },
  }
}
