import { expect, test } from 'vitest'
import { IDLE_JOB } from '../../jobs/job-state'
import { jobPhase } from './phase'

const save = { source: 'orders', id: '1', field: 'note', error: null }
const error = { code: 'run_failed', message: 'No room.', retryable: true }
type Shown = Partial<Parameters<typeof jobPhase>[0]>

test.for<[shown: Shown, isTakingLong: boolean, says: string | undefined]>([
  [{}, true, undefined],
  [{ status: 'resolving' }, false, 'Starting…'],
  [{ status: 'running' }, true, 'Write is still running on the server.'],
  [{ status: 'needs_input' }, true, 'Waiting for you'],
  [{ status: 'running', text: ' \n' }, false, 'Write is running'],
  [{ status: 'running', text: 'Dear\n Ada' }, false, 'Dear Ada'],
  [{ status: 'running', text: `{"a": "${'b '.repeat(60)}"` }, false, 'Write is running'],
  [{ status: 'running', text: `A😀${'x'.repeat(79)}` }, false, `…${'x'.repeat(79)}`],
  [{ status: 'running', text: `${'long '.repeat(30)}end` }, false, `…${'long '.repeat(15)}end`],
  [{ status: 'error', error }, false, 'No room.'],
  [{ status: 'done', save: { ...save, status: 'saving' } }, false, 'Saving to Note…'],
  [{ status: 'done', save: { ...save, status: 'error', error } }, false, 'No room.'],
  [{ status: 'done' }, true, 'Done'],
])('%j (for long: %s) says "%s"', ([shown, isTakingLong, says]) => {
  const job = { ...IDLE_JOB, save: null, ...shown }
  expect(jobPhase(job, { label: 'Write', column: 'Note', isTakingLong })?.says).toBe(says)
})
