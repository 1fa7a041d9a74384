// Measured in the page's engine, whose patterns have slow paths of their own.
import { benchmark, ratio } from '@quendal/testing/benchmark'
import { errorSentenceOf, isOfflineError, isRawErrorText } from './error-sentences'
import { isBareHttpStatus, toPlainJobError } from './job-errors'
import { plainNoticeText } from './notice-text'

const SHORT_LENGTH = 5000
const ROUNDS = 3
const ROUND_MS = 20

/** Each begins something that a pattern looks for, and never ends it. */
// biome-ignore format: a list of scraps reads better in rows
const HOSTILE_RUNS = [
  'a_', '1 ', '(', '[', 'a', ' ', '.', 'aa.', 'a-', '1,', ',', 'Aa', '/a', 'a@', '{a', '` ', '“', '](', '| ', '⟦sealed:',
  '(a ', 'id ', '1 a ', 'gpt-', 'port ', 'at a(', 'type a(', 'GET /', '. a_', 'www.',
]

const READERS: Record<string, (text: string) => unknown> = {
  // Behind something to fix, or the rewriting would not run at all.
  'cleaning a notice': (text) => plainNoticeText(`bad_name ${text}!x`),
  'an error sentence': (text) => [errorSentenceOf(`a.b: ${text}!x`), isRawErrorText(text), isOfflineError(text)],
  'a job sentence': (text) => [
    toPlainJobError(text),
    toPlainJobError(`a_b: A${text}!x`),
    isBareHttpStatus(`HTTP${text}x`),
  ],
}

/** The time of one reading. The page's clock is coarse, so it is read over and over; the quickest round counts. */
function quickestMs(read: () => unknown): number {
  const rounds = Array.from({ length: ROUNDS }, () => {
    const start = performance.now()
    let readings = 0
    for (; performance.now() - start < ROUND_MS; readings++) read()
    return (performance.now() - start) / readings
  })
  return Math.min(...rounds)
}

function growthOf(read: (text: string) => unknown, run: string): number {
  const short = run.repeat(SHORT_LENGTH / run.length)
  const long = short.repeat(10)
  return quickestMs(() => read(long)) / quickestMs(() => read(short))
}

benchmark('Shared kit: ten times the text', (row) => {
  for (const [what, read] of Object.entries(READERS)) {
    let steepest = { run: '', growth: 0 }
    for (const run of HOSTILE_RUNS) {
      const growth = growthOf(read, run)
      if (growth > steepest.growth) steepest = { run, growth }
    }
    const of = `steepest of ${HOSTILE_RUNS.length} hostile runs ("${steepest.run}")`
    row(`${what}, ${of}`, ratio(steepest.growth, 1), 'about 10×')
  }
})
