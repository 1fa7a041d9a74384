/*
 * Runs readAllRows against an in-memory server whose table may differ from one request to the
 * next. readFrom serves each window from that table, notes which window was asked for, and gives
 * back the rows or the shortened error message together with the notes. Each case so fixes both
 * the outcome and the exact requests that led to it. The last test passes its own query, because
 * the scripted server never answers with an error.
 */
import { expect, test } from 'vitest'
import { type ReadAllRowsOptions, readAllRows } from './whole-read'
import type { RowWindow } from './windows'

const numbers = (length: number, from = 0) => Array.from({ length }, (_, at) => from + at)

interface Server {
  /** The table as the request of this number (from 0) finds it. */
  rows(request: number): number[]
  /**
   * When absent, the count is the true number of rows, so a case sets it only to make count and
   * rows disagree.
   */
  total?(rows: number[], request: number): number
}

/** Windows are noted by their first row, with a `#` when they are counted. */
async function readFrom({ rows, total = (all) => all.length }: Server, options: Partial<ReadAllRowsOptions>) {
  const windows: string[] = []
  async function query({ from, to, count }: RowWindow) {
    // push returns the new length, so the first window gets request number 0.
    const request = windows.push(`${from}${count ? '#' : ''}`) - 1
    const all = rows(request)
    // `to` is included but slice stops before its end, hence the + 1. However wide the window, an
    // answer holds at most 1000 rows, so the case with pageSize 5000 goes on at row 999.
    return { data: all.slice(from, Math.min(to + 1, from + 1000)), count: count ? total(all, request) : null }
  }
  // A failure becomes the result, without its label and its closing sentence, so that cases can
  // state it as a short string.
  const result = await readAllRows(query, { label: 'list', pageSize: 3, ...options }).catch((error: Error) =>
    error.message.replace(/^readAllRows\(list\): |\. Refusing.*$/g, ''),
  )
  return { result, windows: windows.join(' ') }
}

const steady = (length: number): Server => ({ rows: () => numbers(length) })
const uncounted = (length: number): Server => ({ ...steady(length), total: () => Number.NaN })
const LATE = { countWhenFull: true }
const CHANGED = 'the table changed while it was read'

// With three rows per window, `0 2# 5# 8#` reads rows 0 to 2 uncounted, then row 2 again with a
// count. That makes five rows, and the windows at 5 and 8 complete the ten. A repeated `0#` is a
// new attempt after the table moved; the third attempt is the last.
test.for<[string, Server, Partial<ReadAllRowsOptions>, string, number[] | string]>([
  ['an empty list', steady(0), {}, '0#', []],
  ['a short list is not counted', steady(2), LATE, '0', numbers(2)],
  ['a list of exactly one window', steady(3), LATE, '0 2#', numbers(3)],
  ['a long list, counted at once', steady(10), {}, '0# 3# 6# 9#', numbers(10)],
  ['a long list, counted late', steady(10), LATE, '0 2# 5# 8#', numbers(10)],
  ['windows of one row', steady(2), { ...LATE, pageSize: 1 }, '0# 1#', numbers(2)],
  ['a page size above what the server answers', steady(1200), { ...LATE, pageSize: 5000 }, '0 999#', numbers(1200)],
  ['a server that declines to count', uncounted(8), LATE, '0 2# 5# 8#', numbers(8)],
  [
    'a row added before the overlap',
    { rows: (request) => (request === 0 ? numbers(4, 1) : numbers(5)) },
    LATE,
    '0 2# 0 2#',
    numbers(5),
  ],
  [
    'a row deleted between two windows',
    { rows: (request) => (request === 0 ? numbers(6) : numbers(5, 1)) },
    {},
    '0# 3# 0# 3#',
    numbers(5, 1),
  ],
  [
    'a table that keeps growing',
    { rows: (request) => numbers(4 + request) },
    { pageSize: 3 },
    '0# 3# 0# 3# 0# 3# 6#',
    `${CHANGED} — collected 9 of 8, the total moved to 9 during the read`,
  ],
  [
    'a short window',
    { ...steady(5), total: () => 6 },
    {},
    '0# 3#',
    'a page came back short of the total — collected 5 of 6',
  ],
  [
    'an empty window',
    { ...steady(3), total: () => 6 },
    {},
    '0# 3#',
    'a page came back empty short of the total — collected 3 of 6',
  ],
  [
    'no rows but a total',
    { ...steady(0), total: () => 6 },
    {},
    '0#',
    'a page came back empty short of the total — collected 0 of 6',
  ],
  [
    'more rows than the total',
    { ...steady(3), total: () => 2 },
    {},
    '0#',
    'final row count does not match the reported total — collected 3 of 2',
  ],
  ['a total above the limit', steady(10), { maxRows: 9 }, '0#', 'exceeded the 9-row safety limit — collected 3 of 10'],
  ['no total and no end', uncounted(99), { maxRows: 5 }, '0# 3#', 'exceeded the 5-row safety limit — collected 6'],
  [
    'a late total that the last window contradicts',
    { ...steady(4), total: (_, request) => (request % 2 ? 5 : Number.NaN) },
    {},
    '0# 3# 0# 3# 0# 3#',
    `${CHANGED} — collected 4 of 5, the total moved to 5 during the read`,
  ],
  ['an abort', steady(10), { signal: AbortSignal.abort('left') }, '0#', 'readAllRows aborted'],
])('%s', async ([, server, options, windows, result]) => {
  expect(await readFrom(server, options)).toEqual({ windows, result })
})

test("a window's error ends the read", async () => {
  // This failure is no IncompleteReadError, so it is thrown at once and not tried again.
  const failing = async () => ({ data: null, count: null, error: { message: 'no' } })
  await expect(readAllRows(failing, { label: 'list' })).rejects.toThrow('readAllRows(list): query failed — no')
})
