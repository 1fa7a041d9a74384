/*
 * Measures how answering a drill question grows with the number of rows. Generated sales go
 * through the vocabulary, readRows and answerQuestion, grouped three levels deep and by month
 * across. One figure counts calls to formatToParts for each row, with a limit of one; the other
 * compares the time for 100,000 rows with that for 50,000.
 */
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { answerQuestion } from './answer-groups'
import { emptyQuestion } from './change-question'
import { readRows } from './row-values'
import { drillVocabulary } from './vocabulary'

interface Sale {
  readonly placed: string
  readonly city: string
  readonly kind: string
  readonly seller: string
  readonly price: number
}
const HOUR_MS = 3_600_000
/**
 * The same count gives the same rows on each run. The hours spread over 730 days, and the added
 * milliseconds keep two rows that share an hour apart, so no two instants are equal.
 */
const salesOf = (count: number): readonly Sale[] =>
  Array.from({ length: count }, (_, at) => ({
    placed: new Date(Date.UTC(2024, 0, 1) + ((at * 7919) % 17_520) * HOUR_MS + at).toISOString(),
    city: `City ${at % 12}`,
    kind: `Kind ${(at * 31) % 9}`,
    seller: `Seller ${(at * 7) % 25}`,
    price: (at * 104_729) % 1000,
  }))
const COLUMNS = ['placed', 'city', 'kind', 'seller', 'price'].map((accessorKey) => ({ accessorKey }))
const QUESTION = { ...emptyQuestion(['sum_price', 'count']), by: ['city', 'kind', 'seller'], across: 'placed:month' }

function answer(rows: readonly Sale[]) {
  const model = { ...drillVocabulary(COLUMNS, rows), timeZone: 'Europe/Berlin' }
  return answerQuestion(readRows(rows, model), QUESTION, model)
}

/** How often the platform is asked what a zone's clocks show. */
function asksOfZone(task: () => unknown): number {
  const clock = Intl.DateTimeFormat.prototype
  const { formatToParts } = clock
  let asks = 0
  // A plain function, as an arrow would lose the formatter that it is called on.
  clock.formatToParts = function count(date) {
    asks++
    return formatToParts.call(this, date)
  }
  // The task must be synchronous: the real method is back as soon as it returns or throws.
  try {
    task()
  } finally {
    clock.formatToParts = formatToParts
  }
  return asks
}

benchmark('Rows in groups of three levels, across months', async (row) => {
  const [few, twice] = [salesOf(50_000), salesOf(100_000)]
  row(
    'times that the zone is asked, for each of 50,000 rows',
    ratio(
      asksOfZone(() => answer(few)),
      few.length,
    ),
    '≤ 1×',
  )
  row('twice the rows take', ratio(await timeOf(() => answer(twice), 3), await timeOf(() => answer(few), 3)), '2×')
})
