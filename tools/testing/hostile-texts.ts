import { benchmark, ratio } from './benchmark'

/** Each begins something that a pattern may look for, and never ends it. */
// biome-ignore format: a list of scraps reads better in rows
const HOSTILE_RUNS = [
  'a', 'Aa', '1', ' ', '\n', '\t', '.', ',', '-', '_', '/', '\\', '"', '(', '[', '{', '<', '`', '*', '~', '|', '#', '&',
  '“', '$', 'a_', 'a-', 'a@', 'a:', '1 ', '1,', '1 a ', 'aa.', '/a', '(a ', '{a', '{"a":', '<a ', '<!--', '](', '[a](',
  '` ', '| ', '- ', '\n> ', '\n```', ' \n', '. a_', '⟦sealed:', 'id ', 'gpt-', 'port ', 'at a(', 'type a(', 'GET /', 'www.',
  'https://a',
]

const SHORTEST_TEXT = 10_000
const LONGEST_TEXT = 1_000_000
/** What a reading should take at least. Below, the engine's own housekeeping weighs more than the reader. */
const READING_MS = 0.5
const ROUNDS = 4
const ROUND_MS = 8

/** Twice the text takes twice the time, or four times where each character looks at all others. */
const SUSPICIOUS_GROWTH = 2.5
const TRIES = 4

type Reader = (text: string) => unknown

/**
 * A group of rows of `npm run bench` for functions that read texts from outside: how much longer each of them takes for
 * twice the text, whatever that is full of. Readers of a syntax of their own bring what begins something in it, too.
 * The file is a `*.page.bench.tsx`, since the patterns of the page's engine have slow paths of their own.
 */
export function benchmarkReaders(
  title: string,
  readers: Record<string, Reader>,
  furtherRuns: readonly string[] = [],
): void {
  const runs = [...new Set([...HOSTILE_RUNS, ...furtherRuns])]
  benchmark(`${title}: twice the text`, async (row) => {
    for (const [what, read] of Object.entries(readers)) {
      let steepest = { run: '', growth: 0 }
      for (const run of runs) {
        const growth = await growthOf(read, run)
        if (growth > steepest.growth) steepest = { run, growth }
      }
      const of = `steepest of ${runs.length} hostile runs (${JSON.stringify(steepest.run)})`
      row(`${what}, ${of}`, ratio(steepest.growth, 1), 'about 2×, not 4×')
    }
  })
}

/** Something else may have kept the computer busy in the middle, so a steep growth has to show each time. */
async function growthOf(read: Reader, run: string): Promise<number> {
  let text = run.repeat(SHORTEST_TEXT / run.length)
  while (text.length < LONGEST_TEXT && (await readingMs(read, text)) < READING_MS) text = text.repeat(4)
  let least = Number.POSITIVE_INFINITY
  for (let tries = 0; tries < TRIES && least > SUSPICIOUS_GROWTH; tries++) {
    least = Math.min(least, await measuredGrowth(read, text))
  }
  return least
}

async function measuredGrowth(read: Reader, text: string): Promise<number> {
  let once = Number.POSITIVE_INFINITY
  let twice = Number.POSITIVE_INFINITY
  for (let round = 0; round < ROUNDS; round++) {
    once = Math.min(once, await readingMs(read, text))
    twice = Math.min(twice, await readingMs(read, text + text))
  }
  return twice / once
}

/** The time of one reading. The page's clock is coarse, so the text is read over and over. */
async function readingMs(read: Reader, text: string): Promise<number> {
  const start = performance.now()
  let readings = 0
  for (; performance.now() - start < ROUND_MS; readings++) {
    // Made anew each time, or the engine might remember its answer. Many patterns are slow only when something follows.
    await read(`${text}!x`)
  }
  return (performance.now() - start) / readings
}
