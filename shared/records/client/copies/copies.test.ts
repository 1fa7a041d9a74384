/*
 * Runs table copies, restores and row defaults against a scripted store, and checks when their
 * loops go on, stop or fail. The copy cases share one helper that plays a list of store answers on
 * a stopped clock, so waiting can be measured without real delay.
 */
import { describe, expect, test, vi } from 'vitest'
import { stopClock } from '../../testing/clock'
import { dataOf, errorOf } from '../../testing/results'
import { refused, type StoreScript, scriptedRecords } from '../../testing/scripted-store'
import { limitsOf } from '../limits'

const table_id = 't'

test('a limit is taken when it is a number of at least its floor', () => {
  // Text counts as a number, so '0' is taken where 0 is allowed. The 0 for `ai_fill_rows_max` is
  // below its floor and leaves the default, 2.9 is cut to 2, and the ceiling is trimmed and put in
  // lower case.
  const stored = {
    ai_fill_try_max: '0',
    ai_fill_rows_max: 0,
    copy_stall_passes: 2.9,
    enrichment_sensitivity_ceiling: ' Public ',
  }
  expect(limitsOf(stored)).toEqual({
    ...limitsOf(null),
    aiFillTryMax: 0,
    copyStallPasses: 2,
    enrichmentSensitivityCeiling: 'public',
  })
})

describe('a table copy', () => {
  const pass = (status: string, more = {}) => ({ duplicated: true, table: { id: 'c', name: 'Copy' }, status, ...more })
  // The step is the same each time, so only `units` shows that the copy moves.
  const links = (units: number) => pass('copying', { step: 'links', pass: { units } })
  const rows = pass('copying', { progress: { records: { done: 1500, total: 12500 } } })

  // The first answer is for the call that starts the copy; the others are given in turn to the
  // calls that continue it.
  async function copied([first, ...further]: StoreScript[string][]) {
    stopClock()
    const startedAt = Date.now()
    const { records, reports } = scriptedRecords({
      records_limits: { copy_stall_passes: 2 },
      table_duplicate: first ?? null,
      table_duplicate_continue: (_, index) => further[index],
    })
    // The timers must run beside the copy, because its wait between busy passes would never end on
    // a stopped clock.
    const [answer] = await Promise.all([records.tableDuplicate({ table_id }), vi.runAllTimersAsync()])
    return { answer, reports, waitedMs: Date.now() - startedAt }
  }

  // With a limit of 2, two busy answers mean one wait of 1000 ms: the second reaches the limit
  // before another wait. For `rows` the first pass counts as movement, so the still count runs 0,
  // 1, 2 and the third pass is given up although it says done.
  test.for<[string, StoreScript[string][], object]>([
    [
      'goes on while links are made',
      [{ ...links(1), from: { id: 't' } }, links(1), links(1), links(1), pass('done')],
      { answer: { data: { from: { id: 't' }, path: '/data/c' } }, waitedMs: 0 },
    ],
    [
      'is given up when it stays busy',
      [pass('busy'), pass('busy')],
      { answer: { error: { message: expect.stringContaining('at step busy after 2 passes') } }, waitedMs: 1000 },
    ],
    [
      'is given up when it stands still, even if it then says done',
      [rows, rows, { ...rows, status: 'done' }],
      {
        reports: [
          {
            code: 'internal',
            hint: 'copy c',
            message: expect.stringContaining('Copy stopped moving at 1,500 of 12,500 rows'),
          },
        ],
      },
    ],
    [
      'fails in the words of the store',
      [pass('discarded', { sentence: 'No room.' })],
      {
        answer: { error: { code: 'refused_by_rule', message: 'No room.', hint: 'copy c' } },
        reports: [expect.not.objectContaining({ hint: 'copy c' })],
      },
    ],
    [
      'names itself in a refusal',
      [rows, refused('42501', { details: 'words' })],
      { answer: { error: { detail: { storeDetail: 'words', copyId: 'c' } } } },
    ],
    [
      'is not guessed at',
      [rows, pass('paused')],
      { answer: { error: { code: 'not_supported', detail: { copyId: 'c' } } } },
    ],
  ])('%s', async ([, passes, expected]) => {
    expect(await copied(passes)).toMatchObject(expected)
  })

  test("when a caller's callback throws, the method returns a failure", async () => {
    const { records } = scriptedRecords({ table_duplicate: rows })
    // The error must arrive as a failed result with its own message, not as a rejected promise.
    const onProgress = () => {
      throw new Error('drawing failed')
    }
    expect((await errorOf(records.tableDuplicate({ table_id, onProgress }))).message).toBe('drawing failed')
  })
})

test('a restore that times out asks for half as many, down to one', async () => {
  const { records, argsOf } = scriptedRecords({ table_restore: refused('57014') })
  expect((await errorOf(records.tableRestoreWhole({ table_id }))).code).toBe('timed_out')
  // Each chunk is half the last, rounded down, so 5 is followed by 2. A time-out at 1 is returned.
  expect(argsOf('table_restore').map(({ p_chunk }) => p_chunk)).toEqual([20, 10, 5, 2, 1])
})

// The first pass runs even when the most is 0. With 9 allowed, the passes send null, 1 and 2, and
// the third answers done.
test.for([
  [0, 1],
  [2, 2],
  [9, 3],
])('row defaults with at most %i passes make %i', async ([maxPasses, passes = 0]) => {
  const { records } = scriptedRecords({
    table_row_defaults_apply: ({ p_after }) => ({
      seen: 10,
      changed: 1,
      next_after: Number(p_after) + 1,
      done: p_after === 2,
    }),
  })
  expect(await dataOf(records.rowDefaultsApplyAll({ table_id, maxPasses }))).toMatchObject({
    seen: 10 * passes,
    changed: passes,
    done: passes === 3,
  })
})
