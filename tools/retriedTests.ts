import type { Reporter } from 'vitest/node'

/** Lists at the end of a run which tests failed before they passed, and why, so that the causes are found. */
export const retriedTests: Reporter = {
  onTestRunEnd(modules) {
    const retried = modules.flatMap(module =>
      [...module.children.allTests('passed')].filter(test => test.diagnostic()?.flaky),
    )
    if (!retried.length) return
    console.log('Passed only when tried again:')
    for (const test of retried) {
      console.log(`  ${test.module.relativeModuleId} > ${test.fullName}`)
      for (const { message } of test.result().errors ?? []) console.log(`    ${message.split('\n', 1)}`)
    }
  },
}
