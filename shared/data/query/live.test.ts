/*
 * Drives lists, entries and feeds through a notes source whose rows, delays and notices the tests
 * control, and checks what is shown and what was read to get there. A test usually shows a list,
 * changes `stored`, sends a notice with `tell` and moves the fake clock by 40 ms, after which the
 * batch is settled. `asked` then tells a row read by id ("get a") from a page read ("list 0"), and
 * `shown()` gives the texts with the total in brackets. The order matters: a notice sent before
 * `stored` is changed could be answered with the old rows.
 */
import { changePagePerson } from '@quendal/auth/testing/clients'
import { heardConsole } from '@quendal/kit/testing/console'
import { onlineManager } from '@tanstack/react-query'
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { DataRefusal, joinLive, type LiveGroup, owedPages, refusalOf, retryPolicyOf, rowKeys, stableKeyOf } from '.'
import { type Note, type NoteSource, note, notesWith, pass } from './testing/notes'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * Both are needed for a new row to be put on top without a read: `asTopRows` gives null for a list
 * that is not plain, and untrusted rows never get that far.
 */
const TRUSTED: Partial<NoteSource> = { trustsLiveRows: async () => true, isPlainList: () => true }

test('keys are stable, and a refusal survives the cache', () => {
  expect(stableKeyOf(undefined)).toBe('{}')
  // Keys are sorted at every depth and undefined fields dropped, so equal parameters share one
  // cache entry however they were written.
  expect(stableKeyOf({ b: [2, { d: 1, c: undefined }], a: 1 })).toBe('{"a":1,"b":[2,{"d":1}]}')
  const refusals = { unknownVersion: () => '', fromThrown: String, retryable: (refusal: unknown) => refusal === 'busy' }
  const thrown = [null, new DataRefusal('busy'), new Error('x')]
  expect(thrown.map((error) => refusalOf({ refusals }, error))).toEqual([null, 'busy', 'Error: x'])
  const retry = retryPolicyOf(refusals)
  // With no `retries` given the limit is 2, so one failure may be followed by another try and two
  // may not. The plain error is no refusal: `retryable` gets null and says no, even at 0 failures.
  expect({ busy: retry(1, thrown[1]), busyAgain: retry(2, thrown[1]), other: retry(0, thrown[2]) }).toEqual({
    busy: true,
    busyAgain: false,
    other: false,
  })
})

test('a list is read while offline too', async () => {
  onlineManager.setOnline(false)
  // The online state is global to the process, so it must be put back even when the expectation
  // fails, or later tests would run offline.
  onTestFinished(() => onlineManager.setOnline(true))
  expect((await notesWith(['a']).show()).shown()).toBe('a (1)')
})

// Without a window the 40 ms count from the first event: those at 15 and 30 ms do not move the
// end. With 300 ms each event starts the wait anew, so the last one at 200 gives 500. Ten events
// would end at 1800 + 300 = 2100, but the wait is cut at 2000.
test.each([
  [undefined, 15, 3, 40],
  [300, 200, 2, 500],
  [300, 200, 10, 2000],
])(
  'with a window of %s ms, events %i ms apart (%i) are settled once, after %i ms',
  async (liveBatchMs, gap, count, due) => {
    const { show, tell, asked } = notesWith(['a'], { liveBatchMs })
    await show()
    for (let sent = 0; sent < count; sent++) setTimeout(tell, sent * gap, { ids: ['a'] })
    await pass(due - 1)
    expect(asked).toEqual([])
    await pass(1)
    expect(asked).toEqual(['get a'])
    await pass(5000)
    expect(asked).toHaveLength(1)
  },
)

describe('a row that a notice carries, over a held version 5', () => {
  const STAMP = '2026-01-02T01:04:05.500000Z'
  const held = { ...note('a', 5, 'held'), at: STAMP }
  const FILLS: Partial<NoteSource> = {
    fillsAbsentFromHeld: true,
    // A row without a text counts as partial. Null sends it on to be filled from the held copy, or
    // to be read when that is not possible.
    liveRow: (row) => ('text' in row ? (row as Note) : null),
  }

  // The text shows which way was taken: "held" means that the old copy stayed or filled the gaps,
  // "read" that the source was asked. Of two rows with version 7 the later one wins. A partial row
  // may be filled at version 6, directly after the held 5, but not at 7, since what version 6
  // changed is unknown. At the same version the instants decide: 03:04:05.5+02 is 01:04:05.5 in
  // UTC and equal, while a difference of one microsecond, which a Date cannot hold, leads to a
  // read.
  test.each<[string, (object | null)[], Partial<NoteSource>, string]>([
    ['newer', [note('a', 6, 'new')], {}, 'new (1)'],
    ['older', [note('a', 4, 'old')], {}, 'held (1)'],
    ['the highest of a batch', [note('a', 7, 'x'), note('a', 7, 'new'), note('a', 6, 'y')], {}, 'new (1)'],
    ['after a notice without one', [null, note('a', 6, 'new')], {}, 'read (1)'],
    ['without a version', [{ id: 'a', text: 'new' }], {}, 'read (1)'],
    ['of another id', [note('b', 6)], {}, 'read (1)'],
    ['one that leaves the lists', [note('a', 6)], { liveEvicts: () => true }, '(0)'],
    ['partial', [{ id: 'a', version: 6 }], { liveRow: () => null }, 'read (1)'],
    ['partial and next', [{ id: 'a', version: 6 }], FILLS, 'held (1)'],
    ['partial and further ahead', [{ id: 'a', version: 7 }], FILLS, 'read (1)'],
    ['partial and older', [{ id: 'a', version: 4 }], FILLS, 'held (1)'],
    ['partial and the same instant', [{ id: 'a', version: 5, at: '2026-01-02 03:04:05.5+02' }], FILLS, 'held (1)'],
    [
      'partial and a microsecond apart',
      [{ id: 'a', version: 5, at: '2026-01-02T01:04:05.500001Z' }],
      FILLS,
      'read (1)',
    ],
  ])('%s', async (_what, rows, fields, shown) => {
    const { stored, show, tell } = notesWith([], fields)
    stored.rows = [held]
    const list = await show()
    // Changed only after the list was shown, so "read" can come from nothing but a new request.
    stored.rows = [note('a', 9, 'read')]
    for (const row of rows) tell({ ids: ['a'], rows: [row as Note | null], events: ['UPDATE'] })
    await pass(40)
    // Fake timers do not drive a module that is loaded on demand, so its import is awaited before
    // the last pass lets the rest run.
    await vi.dynamicImportSettled()
    await pass()
    expect(list.shown()).toBe(shown)
  })

  test('reaches every list and the entry, completed from the held copy', async () => {
    const livePatched = vi.fn()
    const { show, tell, entry, asked } = notesWith(['a'], { ...FILLS, livePatched })
    const lists = [await show(), await show({ name: 'other' })]
    tell({ ids: ['a'], rows: [{ id: 'a', version: 2 }], events: ['UPDATE'] })
    await pass(40)
    await vi.dynamicImportSettled()
    // Two lists, the entry and the callback must all get the same completed row, with the version
    // of the notice and the text of the held copy.
    const rows = [...lists.map(({ data }) => data()?.pages[0]?.rows[0]), entry('a'), livePatched.mock.calls[0]?.[0]]
    expect({ rows, asked }).toEqual({ rows: Array(4).fill(note('a', 2)), asked: [] })
  })
})

// The pages hold one row each and the total starts at 3. Rows put on top raise it to 5 without a
// page read, and `belongsAtTop` sorts y before x. Where the place or the trust is in doubt, each
// loaded page is read again. Three pages are over the limit of 2, so that list stays as it is and
// only counts 2 newer rows.
test.each<[string, Partial<NoteSource>, number, string, string[], number?]>([
  ['trusted, plain', TRUSTED, 1, 'x y a (5)', []],
  ['sorted for the top', { ...TRUSTED, belongsAtTop: (row, first) => row.id > first.id }, 1, 'y x a (5)', []],
  ['not for the top', { ...TRUSTED, belongsAtTop: () => false }, 1, 'x (5)', ['list 0']],
  ['not of this list', { ...TRUSTED, placeDraft: () => null }, 1, 'a (3)', []],
  ['trust that throws', { ...TRUSTED, trustsLiveRows: () => Promise.reject() }, 2, 'x y (5)', ['list 0', 'list 1']],
  ['three pages', {}, 3, 'a b c (3)', [], 2],
])('two new rows: %s', async (_what, fields, pages, shown, reads, newer) => {
  const { stored, show, tell, asked } = notesWith(['a', 'b', 'c'], fields)
  const list = await show({ size: 1 }, pages)
  stored.rows.unshift(note('x'), note('y'))
  tell({ ids: ['x', 'y'] })
  await pass(40)
  expect({ shown: list.shown(), asked, newer: list.data()?.newer }).toEqual({
    shown,
    asked: ['get x', 'get y', ...reads],
    newer,
  })
})

test('a new row is not lost to a read that was sent before it', async () => {
  const { stored, show, tell } = notesWith(['a'], { ...TRUSTED, acceptsUnheldLiveRows: true })
  const reading = await show()
  // From here a read takes 100 ms. One list has pages and a refetch in flight, the other still
  // waits for its first page, and both requests left before x was stored. Each needs a second
  // read, which ends by 200 ms.
  stored.lag.read = 100
  void reading.reader.refetch()
  const firstRead = await show({ name: 'other' })
  stored.rows.unshift(note('x'))
  tell({ ids: ['x'], rows: [note('x')] })
  await pass(200)
  expect({ reading: reading.shown(), firstRead: firstRead.shown() }).toEqual({
    reading: 'x a (2)',
    firstRead: 'x a (2)',
  })
})

test('a row that is gone lowers the total that is shown, whichever page held it', async () => {
  const { stored, show, tell, entry } = notesWith(['a', 'b'])
  const [list, archive] = [await show({ size: 1 }, 2), await show({ archived: true })]
  stored.archived.add('b')
  tell({ ids: ['b'] })
  await pass(40)
  // The row stood on the second page, yet the total of the first falls from 2 to 1, as that is the
  // one shown. The entry is null, which says that the row is gone, and not undefined.
  expect({ list: list.shown(), archive: archive.shown(), entry: entry('b') }).toEqual({
    list: 'a (1)',
    archive: 'b (1)',
    entry: null,
  })

  // The row was noted as gone 40 ms ago and would be taken out of every read for 30 s. A notice
  // without ids forgets such notes first, so the row can return.
  stored.archived.clear()
  tell({ ids: null })
  await pass(40)
  expect(list.shown()).toBe('a b (2)')
})

test('unknown ids read the short lists in scope again; a new shape reads all, at once', async () => {
  const { show, tell, asked } = notesWith(['a', 'b', 'c'], { liveScope: ({ name }) => name !== 'other' })
  await show()
  await show({ name: 'other' })
  const long = await show({ size: 1 }, 3)
  tell({ ids: null })
  await pass(40)
  // `splice` empties the log, so the next count starts at zero. It comes to 5: one page for each
  // of the two short lists and three for the long one, the scope being ignored.
  expect({ asked: asked.splice(0), newer: long.data()?.newer }).toEqual({ asked: ['list 0'], newer: 1 })
  tell({ ids: null, shape: true })
  await pass()
  expect(asked).toHaveLength(5)
})

test('a patch does not make a list that waits to be read again look fresh', async () => {
  const { stored, show, tell } = notesWith(['a'])
  const hidden = await show()
  hidden.hide()
  stored.rows = [note('x'), note('a', 2, 'new')]
  // The first notice marks the hidden list as stale, the second patches a row in it. Writing data
  // normally clears that mark in the query cache. No notice names x, so x can appear only if the
  // list is read again.
  for (const event of [{ ids: null }, { ids: ['a'] }]) {
    tell(event)
    await pass(40)
  }
  expect((await show()).shown()).toBe('x new (2)')
})

test('a re-read waits for the read in flight and for the further page that was asked for', async () => {
  const { client, stored, show, tell, asked } = notesWith(['a', 'b', 'c'])
  const { reader } = await show({ size: 1 })
  stored.lag.read = 100
  void reader.refetch()
  // The further page is owed while the refetch is still running. The order is then the refetch,
  // the owed page, and one re-read of both pages: the second notice finds the list already waiting
  // and adds nothing.
  owedPages(client).set(reader.getCurrentQuery().queryHash, { pages: 2, fetchNext: reader.fetchNextPage })
  for (const _notice of [1, 2]) {
    tell({ ids: null })
    await pass(40)
  }
  await pass(1000)
  expect(asked).toEqual(['list 0', 'list 1', 'list 0', 'list 1'])
  expect(owedPages(client).size).toBe(0)
})

test('sources with one live key share a feed, which outlives its last reader by 30 s', async () => {
  const { client, source, feeds, tell, asked } = notesWith(['a'])
  const twin = { ...source, key: ['twin'], liveKey: source.key }
  const listener = vi.fn()
  // Puts the row into the cache under the twin's key, so a notice about it leads to a read. The id
  // "unshown" is held nowhere and is not asked for.
  client.setQueryData(rowKeys.row(twin, 'a'), note('a', 0))
  joinLive(client, source)()
  const [feed] = feeds
  await pass(29_999)
  const leave = joinLive(client, twin, listener)
  tell({ ids: ['a', 'unshown'] })
  await pass(60_000)
  expect({ feeds: [...feeds], asked }).toEqual({ feeds: [feed], asked: ['get a'] })
  expect(listener).toHaveBeenCalledOnce()
  leave()
  await pass(29_999)
  // Leaving twice must not start the 30 s anew. The feed closes 1 ms later, before the 40 ms of
  // the last notice are over, so that notice leads to no read.
  leave()
  tell({ ids: ['a'] })
  await pass(1000)
  expect({ feeds: [...feeds], asked }).toEqual({ feeds: [], asked: ['get a'] })
})

test.each([
  ['complete', 2, 0, ['a', 'b']],
  ['being read', 2, 9000, ['a', 'b']],
  ['read for too long', 2, 11_000, undefined],
  ['not complete', 1, 100, undefined],
])('a feed may borrow the whole list: %s', async (_what, size, lag, ids) => {
  let held: (() => Promise<Note[] | null>) | undefined
  const subscribe: NoteSource['subscribe'] = (_handler, cache) => {
    held = cache.held
    return () => {}
  }
  // Only the list without a name may be lent. The narrowed one is shown first to check that it is
  // not taken instead.
  const { stored, show } = notesWith(['a', 'b'], { subscribe, holdsWholeLive: ({ name }) => !name })
  await show({ name: 'narrowed' })
  stored.lag.read = lag
  await show({ size })
  const rows = held?.()
  // A list still being read is waited for, but no longer than 10 s: at 9000 ms the rows arrive in
  // time, at 11,000 the answer is already null.
  await pass(10_000)
  expect((await rows)?.map(({ id }) => id)).toEqual(ids)
})

test('the next person of the page sees no row of the former one', async () => {
  const { stored, show, writer, entry } = notesWith(['a'])
  const list = await show()
  await writer.update('a', { text: "ada's" })
  // The new row has version 1, so a copy kept from the former person with a higher version would
  // win over it. The delay of 100 ms leaves a gap in which nothing may be shown.
  Object.assign(stored, { rows: [note('a', 1, "ben's")], lag: { read: 100, write: 0 } })
  await changePagePerson('ben')
  expect({ list: list.shown(), entry: entry('a') }).toEqual({ list: undefined, entry: undefined })
  await pass(100)
  expect(list.shown()).toBe("ben's (1)")
})

test('a group fills its channels, opens before it closes, and leaves out what could not open', async () => {
  const heard = heardConsole()
  const { client, source } = notesWith([])
  const log: string[] = []
  const notifiers: Parameters<LiveGroup['open']>[1][] = []
  const open: LiveGroup['open'] = (values, notify) => {
    if (values.includes('x')) throw new Error('full')
    notifiers.push(notify)
    log.push(`+${values}`)
    return () => log.push(`-${values}`)
  }
  const join = (value: string) =>
    joinLive(client, { ...source, key: [value], liveGroup: { key: ['g'], value, perChannel: 2, open } }, () =>
      log.push(value),
    )
  // Empties the log each time, so an expectation sees only what happened since the one before.
  const after = async (ms: number) => (await pass(ms)) && log.splice(0).join(' ')

  const [c, b, a] = ['c', 'b', 'a'].map(join)
  expect(await after(40)).toBe('+a,b +c')
  notifiers[0]?.(null)
  notifiers[0]?.(['b'])
  a?.()
  // Null notifies both values of the channel, the list only b. The feed of a ends after 30 s, and
  // 40 ms later b has its own channel before the shared one closes.
  expect(await after(30_040)).toBe('a b b +b -a,b')
  const x = join('x')
  // x is to share a channel with b. As that cannot open, the former channel of b closes too, which
  // makes the 2 values of the message below.
  expect(await after(40)).toBe('-b')
  const d = join('d')
  expect(await after(40)).toBe('+c,d -c')
  for (const leave of [b, c, d, x]) leave?.()
  expect(await after(60_000)).toBe('-c,d')
  expect(heard.error).toEqual([
    '[@quendal/data/query] A live channel could not open for 2 value(s); they are not watched: full',
  ])
})
