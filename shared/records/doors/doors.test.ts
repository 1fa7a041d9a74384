/*
 * Runs the door caller against scripted stores, and checks both the result handed back and what a
 * caller cannot see: which requests went out, what was reported or logged, and who was told of a
 * write. Several tests hold a first response back with a promise, start other calls meanwhile, and
 * release it last, so the order of their lines is part of the test. The retry table counts
 * requests per error code. The last two tests leave the caller out and try the console reporter
 * and the client-backed data source directly.
 */
import { consoleLines } from '@quendal/data/testing/console'
import { scriptedDb } from '@quendal/data/testing/scripted-db'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { onRecordsChanged, onRecordsReset, onTableChanged } from '../signals'
import { openTableNotices } from '../table-notices'
import { errorOf } from '../testing/results'
import { refused, type StoreScript, scriptedSource } from '../testing/scripted-store'
import {
  backendDataSource,
  type DoorCallerConfig,
  type RecordsErrorReport,
  recordsDoorCaller,
  recordsErrorReporter,
} from '.'

/**
 * Retries sleep for no time here, so a call that is asked five times still ends at once. `config`
 * is spread last, so a test may replace any of these defaults, the reporter and the retry options
 * included.
 */
function callerOver(script: StoreScript, config: Partial<DoorCallerConfig> = {}) {
  const source = scriptedSource(script)
  const reports: RecordsErrorReport[] = []
  const onError = (report: RecordsErrorReport) => reports.push(report)
  const call = recordsDoorCaller({
    dataSource: source.dataSource,
    onError,
    retry: { sleep: async () => {} },
    ...config,
  })
  return { ...source, reports, call }
}

describe('the door caller', () => {
  test('an empty argument and a door that is not ready are refused unsent; null is asked', async () => {
    const { call, doors, reports } = callerOver({ views: [] }, { doorReady: (door) => door === 'views' })
    await call('views', { p_table_id: '' }, 'w')
    // Neither `quiet` nor `absentOk` silences this one: a door that `doorReady` denies goes
    // straight to the reporter, before those options are looked at.
    await call('other', {}, 'w', { quiet: true, absentOk: true })
    expect(reports).toMatchObject([
      { code: 'invalid_argument', message: 'views was asked with an empty table_id, so it was not run.', where: 'w' },
      { code: 'door_absent' },
    ])
    await call('views', { p_table_id: null }, 'w')
    expect(doors()).toEqual(['views'])
  })

  test('equal reads share one request, whatever the order of their keys, unless a write (even a refused one) came between', async () => {
    const slow = Promise.withResolvers()
    const { call, doors } = callerOver({ views: () => slow.promise, record_write: refused('23514') })
    const reads = [call('views', { a: 1, b: { c: 1, d: 2 } }, 'w'), call('views', { b: { d: 2, c: 1 }, a: 1 }, 'w')]
    // Both writes are refused, so neither announces a change or clears the cached facts. What
    // parts the third read from the first two is that the caller empties its in-flight map once a
    // write settles, whatever its outcome.
    await Promise.all([call('record_write', {}, 'w'), call('record_write', {}, 'w')])
    reads.push(call('views', { a: 1, b: { c: 1, d: 2 } }, 'w'))
    // Released only now: had the first read ended earlier, its in-flight entry would be gone
    // anyway and the third read would prove nothing.
    slow.resolve([])
    await Promise.all(reads)
    expect(doors()).toEqual(['views', 'record_write', 'record_write', 'views'])
  })

  test('an absent door is told from a missing argument, and is silent where that is an answer', async () => {
    const { call, reports } = callerOver({ old: refused('42883') })
    expect(await errorOf(call('old', {}, 'w', { absentOk: true }))).toMatchObject({
      code: 'door_absent',
      sqlstate: '42883',
    })
    expect(reports).toEqual([])
    // The script has no `views`, so the store answers as for an absent door. Arguments that are
    // undefined explain that better, so they are named; with no arguments at all, the next call
    // gets the absent-door message.
    expect(await errorOf(call('views', { p_a: undefined, p_b: undefined }, 'w'))).toMatchObject({
      code: 'invalid_argument',
      message: 'views was asked without p_a, p_b, so it was not run.',
      sqlstate: 'PGRST202',
    })
    expect((await errorOf(call('views', {}, 'w'))).message).toContain('has no door `custom.views` yet')
  })

  test('a quiet call is logged and not reported', async () => {
    const lines = consoleLines('info')
    const { call, reports, sent } = callerOver({ views: refused('42501') })
    await call('views', {}, 'w', { quiet: true })
    expect({ reports, lines }).toEqual({ reports: [], lines: [['[@quendal/records] w: door - refused']] })
    // The two flags tell a host that records failed requests not to count a refusal this caller
    // expects.
    expect(sent[0]?.options).toEqual({ schema: 'custom', allowRefusal: true, allowMissing: true })
  })

  test('after a write everybody is told in order, and a listener that throws does not fail it', async () => {
    consoleLines('error')
    const told: unknown[] = []
    const stops = [
      onRecordsReset(() => {
        told.push('reset')
        throw new Error('listener')
      }),
      onTableChanged((id) => told.push(`table ${id}`)),
      onRecordsChanged((id) => told.push(`record ${id}`)),
    ]
    // The listeners belong to the page and not to one caller, so without this they would also hear
    // the writes of later tests.
    for (const stop of stops) onTestFinished(stop)
    const { call } = callerOver({ record_update: {}, views: [] }, { wrote: (door) => told.push(door) })
    await call('views', {}, 'w')
    expect((await call('record_update', { p_table_id: 't', p_record_id: 'r' }, 'w')).ok).toBe(true)
    expect(told).toEqual(['reset', 'record_update', 'table t', 'record r'])
  })

  test('a table fact is cached until a write, and one that was read before a write is never cached', async () => {
    const slow = Promise.withResolvers()
    // The first request waits for `slow`, and a later one answers with its own index. The early
    // read took its facts map before the write replaced it, so its 0 lands in the discarded map;
    // the next read asks again and gets 1, and the one after finds that 1 cached.
    const { call, argsOf } = callerOver({ views: (_, index) => (index ? index : slow.promise), record_write: 'id' })
    const read = () => call('views', {}, 'w', { cache: true })
    const early = read()
    await call('record_write', {}, 'w')
    slow.resolve(0)
    await early
    expect([await read(), await read()]).toMatchObject([{ data: 1 }, { data: 1 }])
    expect(argsOf('views')).toHaveLength(2)
  })

  test.each([
    ['somebody else', false],
    ['this page, which lost the response', true],
  ])('after the notice of a write by %s, no read joins an earlier one or finds it cached', async (_writer, isOwn) => {
    const slow = Promise.withResolvers()
    const { call } = callerOver({ views: (_, index) => (index ? 'new' : slow.promise) })
    const read = () => call('views', {}, 'w', { cache: true })
    const early = read()
    // No write passes through this caller, so its in-flight map still holds the early read. The
    // late read does not join it because the notice has replaced the facts map that the early read
    // began with.
    openTableNotices('t', vi.fn(), vi.fn(), { isOwn: () => isOwn }).notice({ record_ids: ['r'] })
    const late = read()
    slow.resolve('old')
    expect({ early: await early, late: await late, next: await read() }).toMatchObject({
      early: { data: 'old' },
      late: { data: 'new' },
      next: { data: 'new' },
    })
  })

  test('it never throws: not when the page bundles, the source or the arguments fail', async () => {
    const fail = () => Promise.reject(new TypeError('Failed to fetch'))
    const { call } = callerOver({ views: fail }, { held: fail })
    expect((await errorOf(call('views', {}, 'w'))).code).toBe('unreachable')
    // A bigint cannot be written as JSON, so the call fails while its key is made, before any
    // request.
    expect((await errorOf(call('views', { p_big: 1n }, 'w'))).code).toBe('internal')
  })

  // The last number counts the first request too: 5 means that the list of delays ran out after
  // four repeats. A read without a code is repeated once, but a write is not, since it may have
  // been carried out. `p_chunk` stops the repeat after a time-out for writes only; a read is still
  // asked twice.
  test.for<[string, string, object, number]>([
    ['views', '40001', {}, 5],
    ['views', '', {}, 2],
    ['views', '57014', { p_chunk: 1 }, 2],
    ['views', 'PGRST002', {}, 1],
    ['views', '23514', {}, 1],
    ['record_write', '55P03', {}, 5],
    ['record_write', 'custody_unavailable', {}, 5],
    ['record_write', '57014', {}, 2],
    ['record_write', '57014', { p_chunk: 1 }, 1],
    ['record_write', '', {}, 1],
  ])('%s answered "%s" with %j is asked %i times', async ([door, code, args, asks]) => {
    const { call, sent } = callerOver({ [door]: refused(code) })
    await call(door, { ...args }, 'w')
    expect(sent).toHaveLength(asks)
  })

  test('offline, a read is not tried again', async () => {
    vi.stubGlobal('navigator', { onLine: false })
    onTestFinished(() => void vi.unstubAllGlobals())
    // The same empty code gets a read asked twice when online.
    const { call, sent } = callerOver({ views: refused('') })
    await call('views', {}, 'w')
    expect(sent).toHaveLength(1)
  })
})

test('the console report is an error only where somebody has to mend something', () => {
  const [info, errors] = [consoleLines('info'), consoleLines('error')]
  const report = recordsErrorReporter()
  report({ code: 'stale_write', message: 'Late.', where: 'w' })
  report({ code: 'timed_out', message: 'Slow.', hint: 'Less.', asked: 'all', where: 'w' })
  // Each captured line is a list of console arguments, so two levels are flattened; the info lines
  // come first because of the array's order, not because of when they were written.
  expect([info, errors].flat(2)).toEqual([
    '[@quendal/records] w: stale_write — Late.',
    '[@quendal/records] w: timed_out — Slow. (Less.) · asked all',
  ])
})

test('the data source over a client is made once, and refuses what cannot be meant', async () => {
  const { client, sent } = scriptedDb(() => 7)
  const source = backendDataSource(client)
  expect(backendDataSource(source)).toBe(source)
  expect((await backendDataSource({}).rpc('x', {}, { schema: 'custom' })).error?.code).toBe('data_source_unbound')
  expect((await source.rpc('x')).error?.code).toBe('schema_unsaid')
  expect(await source.rpc('x', undefined, { schema: 'iam', opId: 'op' })).toMatchObject({ data: 7, error: null })
  // One entry only: the two refusals above were answered without a request. The undefined
  // arguments were sent as an empty object.
  expect(sent).toMatchObject([
    { path: '/rest/v1/rpc/x', body: {}, headers: { 'content-profile': 'iam', 'x-orvek-op-id': 'op' } },
  ])
})
