import type { Reporter, TestCase, TestModule } from 'vitest/node'
import type {} from '../testing/benchmark'

/** Prints each benchmark's rows as it ends. */
export default class RowReporter implements Reporter {
  onTestCaseResult(benchmark: TestCase): void {
    if (benchmark.result().state === 'skipped') return
    const rows = benchmark.meta().rows ?? []
    const width = Math.max(...rows.map(({ what }) => what.length))
    console.log(`\n${benchmark.name}`)
    for (const { what, measured, aim } of rows) {
      console.log(`  ${what.padEnd(width)}  ${measured}${aim === undefined ? '' : `  (aim: ${aim})`}`)
    }
    for (const error of benchmark.result().errors ?? []) console.log(`  FAILED: ${error.stack ?? error.message}`)
  }

  onTestModuleEnd(file: TestModule): void {
    for (const error of file.errors()) console.log(`\nFAILED: ${file.relativeModuleId}: ${error.message}`)
  }
}
