import { expect, test } from 'vitest'
import { runSuite, SUITE_PRESETS, SUITES, type SuiteName } from '../testing/markdown-suites'
import { differenceOf } from '../testing/suite-differences'

for (const suite of Object.keys(SUITES) as SuiteName[]) {
  test.for(SUITE_PRESETS)(
    `the examples of ${suite} come out as expected in %s, or for a known reason not`,
    (preset) => {
      const results = runSuite(suite, preset)
      const unexpected = results.filter(({ isAsExpected }) => !isAsExpected).map(({ name }) => name)
      expect(unexpected).toEqual(results.map(({ name }) => name).filter((name) => differenceOf(name, preset)))
    },
  )
}
