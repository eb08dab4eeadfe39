import type { Reporter } from 'vitest/node'

/** Lists, at the end of a run, the tests that passed only after a retry, with the errors of their failed attempts. */
export const retriedTests: Reporter = {
  onTestRunEnd(modules) {
    const retried = modules.flatMap(module =>
      [...module.children.allTests('passed')].filter(test => test.diagnostic()?.flaky),
    )
    if (!retried.length) return
    console.log('Passed only after a retry:')
    for (const test of retried) {
      console.log(`  ${test.module.relativeModuleId} > ${test.fullName}`)
      for (const { message } of test.result().errors ?? []) console.log(`    ${message.split('\n', 1)}`)
    }
  },
}
