/*
 * Runs imports to each of their ends and checks what was sent and what the store holds afterwards.
 * Half of the tests use a scripted store, whose answers are fixed and whose calls can be counted;
 * the others write into real tables of a local platform as ada. Most turn on calling runImport
 * again with the same facts: what was kept under table and digest decides whether it goes on,
 * begins anew or is told that the rows are known. That memory lives as long as the module, so
 * tests keep apart by using a table of their own.
 */
import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { madeTable, namesIn, recordsOnPlatform } from '@quendal/records/testing/on-platform'
import { dataOf } from '@quendal/records/testing/results'
import { refused, type StoreScript, scriptedRecords } from '@quendal/records/testing/scripted-store'
import { expect, test, vi } from 'vitest'
import { inBatchesOf } from '../testing/batches'
import { countedMessage, type ImportRun, noteReplacedRows, runImport, runOfRefused, stoppedImport } from '.'

const ada = await recordsOnPlatform(await sharedPlatform(), DEMO_PEOPLE.ada)

const rowsUpTo = (count: number) => Array.from({ length: count }, (_, index) => ({ Name: `row ${index + 1}` }))

/**
 * The digest depends on the count alone. Two runs with the same table and count are therefore one
 * import to keyOf, which is how a second call finds the first. When a test passes its own rows,
 * their number has to match the count it gives.
 */
const runOf = (tableId: string, count: number, more: Partial<ImportRun> = {}): ImportRun => ({
  facts: { tableId, digest: `digest of ${count}` },
  beginning: {},
  arrangement: { leftOut: [] },
  rows: rowsUpTo(count),
  mapping: { Name: 'name' },
  unmapped: 'ignore',
  ...more,
})

/** Takes rows until `failsAt`, and then again. */
function store(failsAt?: number) {
  // Shared by all calls to one store, so a second runImport finds the rows that the first one
  // left.
  let seen = 0
  let isFinished = false
  const counts = () => ({ rows_seen: seen, rows_written: seen, rows_duplicate: 0, rows_refused: 0 })
  const script: StoreScript = {
    io_import_begin: { import_id: crypto.randomUUID(), already: false, message: '', rows_per_call: 250 },
    // The index counts the calls to this door, refused ones included. With failsAt 1 the second
    // batch fails and adds nothing to seen, and the third is taken.
    io_import_rows: ({ p_rows }, index) => {
      if (index === failsAt) return refused('XX000')
      const count = Array.isArray(p_rows) ? p_rows.length : 0
      seen += count
      // A batch answers with its own counts, because runImport adds them up. Repeating the running
      // total here would count earlier rows twice. The finish and the list of imports give the
      // total instead.
      return {
        ...counts(),
        rows_seen: count,
        rows_written: count,
        outcomes: [],
        rows_per_call: seen >= 500 ? 100 : null,
      }
    },
    io_import_finish: () => {
      isFinished = true
      return { ...counts(), message: '{written} of {seen}, {refused} refused, {other}', proposals: [] }
    },
    // Reads the id from the script when it is called, so the list names the same import that the
    // beginning handed out.
    io_imports: () => [
      {
        import_id: (script.io_import_begin as { import_id: string }).import_id,
        ...counts(),
        finished_at: isFinished || null,
      },
    ],
  }
  const { records, argsOf } = scriptedRecords(script)
  return { records, argsOf, batches: () => argsOf('io_import_rows').map(({ p_rows }) => (p_rows as unknown[]).length) }
}

test('rows go in batches of the size that the store wants', async () => {
  const { records, batches } = store()
  const end = await runImport(records, runOf(crypto.randomUUID(), 750))
  expect(end).toMatchObject({ at: 'finished', sentence: '750 of 750, 0 refused, {other}' })
  // The answer to the second batch brings seen to 500 and asks for 100 from then on. The 250 rows
  // left go as 100, 100 and 50. A null keeps the size as it was.
  expect(batches()).toEqual([250, 250, 100, 100, 50])
})

test('an import that broke off goes on behind the rows that the store has', async () => {
  const { records, argsOf, batches } = store(1)
  const run = runOf(crypto.randomUUID(), 600)
  expect(await runImport(records, run)).toMatchObject({ at: 'broke-off', counts: { rows_written: 250 } })
  expect(await stoppedImport(records, run.facts)).toMatchObject({ data: { counts: { rows_seen: 250 }, total: 600 } })
  expect(await runImport(records, run)).toMatchObject({ at: 'finished', counts: { rows_written: 600 } })
  // The second 250 is the refused batch and the third is the same rows again. That brings seen to
  // 500, so the last 100 rows follow the new size. The import was begun only once, since its id
  // was kept.
  expect([argsOf('io_import_begin').length, batches()]).toEqual([1, [250, 250, 250, 100]])
  expect(await stoppedImport(records, run.facts)).toEqual({ ok: true, data: undefined })
})

test('a stop is seen between two batches, and the import is finished all the same', async () => {
  const { records, argsOf, batches } = store()
  const stop = new AbortController()
  const onProgress = ({ rows_seen }: { rows_seen: number }) => void (rows_seen === 500 && stop.abort())
  const run = runOf(crypto.randomUUID(), 700)
  expect(await runImport(records, { ...run, stop: stop.signal, onProgress })).toMatchObject({
    at: 'stopped',
    counts: { rows_written: 500 },
  })
  expect(argsOf('io_import_finish')).toHaveLength(1)
  // The other rows go into an import of their own.
  expect(await stoppedImport(records, run.facts)).toMatchObject({ data: { counts: { rows_seen: 500 } } })
  expect((await runImport(records, run)).at).toBe('finished')
  // The stopped import was finished, so the rest needs a new one. It is forced, or the store would
  // answer that it knows these rows.
  expect(argsOf('io_import_begin').map(({ p_force }) => p_force)).toEqual([false, true])
  // The last 200 rows go in one batch, since the new import takes its size of 250 from its own
  // beginning and not the 100 that the old one had come to.
  expect(batches()).toEqual([250, 250, 200])

  // The signal is looked at only after a batch, and counts only while rows are left. Here the one
  // batch holds all 250, so there is nothing to stop.
  const late = await runImport(store().records, runOf(crypto.randomUUID(), 250, { stop: AbortSignal.abort() }))
  expect(late.at).toBe('finished')
})

test('rows that were archived are no reason to go on behind them', async () => {
  const { records, batches } = store(1)
  const run = runOf(crypto.randomUUID(), 300)
  await runImport(records, run)
  noteReplacedRows(run.facts.tableId)
  expect(await stoppedImport(records, run.facts)).toEqual({ ok: true, data: undefined })
  await runImport(records, run)
  expect(batches()).toEqual([250, 50, 250, 50])
})

test('rows that were imported before are not sent', async () => {
  const { records, doors } = scriptedRecords({ io_import_begin: { already: true, message: 'Known.', import_id: 'i' } })
  expect(await runImport(records, runOf('t', 3))).toEqual({ at: 'already', message: 'Known.' })
  expect(doors()).not.toContain('io_import_rows')
})

test('the store’s message may name its counts, or not', () => {
  const counts = { rows_seen: 4, rows_written: 3, rows_duplicate: 1, rows_refused: 0 }
  // A name is looked up with rows_ before it. There is no count called rows_constructor, so that
  // place stays as it was written.
  expect(countedMessage('{written} in, {duplicate} known, {constructor}', counts)).toBe('3 in, 1 known, {constructor}')
})

test('no row comes twice and none is lost, although the answer to the second batch was lost', async () => {
  const { table_id } = await madeTable(ada)
  const run = runOf(table_id, 50)
  // A copy, so that the spy replaces importRows here only and ada still reaches the real store.
  const client = { ...ada, importBegin: inBatchesOf(20, ada) }
  const importRows = vi.spyOn(client, 'importRows')
  importRows.mockImplementationOnce(ada.importRows).mockImplementationOnce(async (batch) => {
    await ada.importRows(batch)
    return { ok: false, error: { code: 'unreachable', message: '' } }
  })
  // The store has 40 rows by now, but the run counts only the 20 it was told of. The next run has
  // to ask the store, or it would send rows 21 to 40 again.
  expect(await runImport(client, run)).toMatchObject({ at: 'broke-off', counts: { rows_seen: 20 } })
  expect(await runImport(client, run)).toMatchObject({ at: 'finished', counts: { rows_written: 50 } })
  expect(await runImport(client, run)).toMatchObject({ at: 'already' })
  const stored = await dataOf(ada.list({ table_id, limit: 1000 }))
  // Both numbers are needed: one row lost and another doubled would still make 50 rows, but only
  // 49 names.
  expect([stored.rows.length, new Set(namesIn(stored)).size]).toEqual([50, 50])
})

test('half an emoji costs its cell one character, and no batch', async () => {
  const { table_id } = await madeTable(ada)
  const run = runOf(table_id, 2, { rows: [{ Name: 'cut \ud83d' }, { Name: 'whole 🙂' }] })
  expect(await runImport(ada, run)).toMatchObject({ at: 'finished', counts: { rows_written: 2 } })
  expect(namesIn(await dataOf(ada.list({ table_id }))).sort()).toEqual(['cut \ufffd', 'whole 🙂'])
})

test('of two windows with the same rows one imports them', async () => {
  const { table_id } = await madeTable(ada)
  const client = { ...ada, importBegin: inBatchesOf(20, ada) }
  const run = runOf(table_id, 50)
  const whileRunning: unknown[] = []
  // Called after the batches of 20, 20 and 10, so three rivals start. They get the plain run
  // without this callback, and so start none themselves.
  const onProgress = () => void whileRunning.push(runImport(client, run))
  expect(await runImport(client, { ...run, onProgress })).toMatchObject({
    at: 'finished',
    counts: { rows_written: 50 },
  })
  const others = await Promise.all(whileRunning)
  const notBegun = expect.objectContaining({ at: 'not-begun' })
  // The last one begins as the import ends, and may find that done.
  const refused = expect.objectContaining({ at: expect.stringMatching(/^(not-begun|already)$/) })
  expect(others).toEqual([notBegun, notBegun, refused])
  expect(await runImport(client, run)).toMatchObject({ at: 'already' })
})

test('a batch without an answer can be given up, and comes no more once the import goes on', async () => {
  const { table_id } = await madeTable(ada)
  const run = runOf(table_id, 50)
  const client = { ...ada, importBegin: inBatchesOf(20, ada) }
  const network = Promise.withResolvers<void>()
  const late: ReturnType<typeof ada.importRows>[] = []
  const importRows = vi.spyOn(client, 'importRows')
  importRows.mockImplementationOnce(ada.importRows).mockImplementationOnce((batch) => {
    late.push(network.promise.then(() => ada.importRows(batch)))
    return late[0] as (typeof late)[0]
  })
  const stop = new AbortController()
  const onSilence = vi.fn()
  // Only the timeout of answerOrStop has to be moved by hand; other clocks stay real for the
  // platform.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  const end = runImport(client, { ...run, stop: stop.signal, onSilence })
  await expect.poll(() => late).toHaveLength(1)
  vi.advanceTimersByTime(30_000)
  // Checked before the stop, since giving up ends the wait and tells onSilence false.
  expect(onSilence.mock.calls).toEqual([[true]])
  stop.abort()
  expect(await end).toMatchObject({ at: 'broke-off', counts: { rows_seen: 20 } })
  vi.useRealTimers()

  const rest = runImport(client, {
    ...run,
    // Lets the late batch go only after the new import has written its first rows. By then the old
    // import has been finished, so the store refuses the batch instead of writing rows 21 to 40
    // twice.
    onProgress: () => network.resolve(),
  })
  expect(await rest).toMatchObject({ at: 'finished', counts: { rows_written: 30 } })
  expect(await late[0]).toMatchObject({ ok: false })
  const stored = await dataOf(ada.list({ table_id, limit: 1000 }))
  expect([stored.rows.length, new Set(namesIn(stored)).size]).toEqual([50, 50])
})

test('refused rows are sent again alone, also those whose answer was lost', async () => {
  const { table_id } = await madeTable(ada, {
    fields: [{ key: 'state', label: 'State', type: 'select', options: ['Open'] }],
  })
  const states = ['Open', 'Late', 'Open', 'Late', 'Open']
  const run = runOf(table_id, 5, {
    arrangement: { leftOut: [0] },
    rows: states.map((State, index) => ({ Name: `row ${index + 1}`, State })),
    mapping: { Name: 'name', State: 'state' },
  })
  const client = { ...ada, importBegin: inBatchesOf(2, ada) }
  // The first batch holds rows 1 and 2. The store refuses row 2, but the run never hears of it.
  vi.spyOn(client, 'importRows').mockImplementationOnce(async (batch) => {
    await ada.importRows(batch)
    return { ok: false, error: { code: 'unreachable', message: '' } }
  })
  expect((await runImport(client, run)).at).toBe('broke-off')
  expect(await runImport(client, run)).toMatchObject({ at: 'finished', counts: { rows_written: 3, rows_refused: 2 } })
  const again = runOfRefused(run)
  // The places count all rows, also the one left out. With place 0 gone, the five written rows sit
  // at 1 to 5, so the refused rows 2 and 4 are at places 2 and 4.
  expect(again).toMatchObject({ arrangement: { again: [2, 4] }, rows: [{ Name: 'row 2' }, { Name: 'row 4' }] })

  // Whoever wants all rows once more is still asked first.
  expect((await runImport(ada, run)).at).toBe('already')
  const [state] = (await dataOf(ada.fields({ table_id, recordType: '*' }))).filter(({ key }) => key === 'state')
  // Now the field takes the value for which both rows were refused, so the same rows can be
  // written.
  await dataOf(ada.fieldUpdate({ field_id: state?.id ?? '', patch: { options_add: ['Late'] } }))
  if (again) expect(await runImport(ada, again)).toMatchObject({ at: 'finished', counts: { rows_written: 2 } })
  expect(runOfRefused(run)).toBeUndefined()
  // Another window may still offer them.
  if (again) expect((await runImport(ada, again)).at).toBe('already')
  const stored = await dataOf(ada.list({ table_id }))
  expect(namesIn(stored).sort()).toEqual(run.rows.map(({ Name }) => Name))
})
