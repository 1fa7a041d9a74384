/*
 * Checks which facts about a request's end count as a limit stop, and which of them wins when
 * several are given. Each row holds the facts and the expected kind, label and detail, or null
 * where no limit is to be found.
 */
import { expect, test } from 'vitest'
import { type LimitStopFacts, readLimitStop } from './limit-stop'

/**
 * The message is padded with spaces, so that expecting "Too many errors." also proves the
 * trimming.
 */
const warning = { code: 'loop_guard_paused', user_message: ' Too many errors. ' }

test.each<[LimitStopFacts, [kind: string, label: string, detail: string | null] | null]>([
  [{ stopStatus: 'truncated' }, ['length_limit', 'Cut off at its length limit', null]],
  [{ stopStatus: 'truncated', requestStatus: 'cancelled' }, null],
  [{ stopStatus: 'suspended_awaiting_client', warnings: [warning] }, null],
  [{ warnings: [{ code: 'other' }, warning] }, ['loop_guard', 'Stopped: repeated tool errors', 'Too many errors.']],
  [
    { stopStatus: 'paused_loop_guard', error: '{"type":"x","message":"Said so"}', warnings: [warning] },
    ['loop_guard', 'Stopped: repeated tool errors', 'Said so'],
  ],
  [
    { requestStatus: 'paused', errorType: '', finishReason: 'length' },
    ['length_limit', 'Cut off at its length limit', null],
  ],
  [{ requestStatus: 'paused', error: { error_type: 'rate_limit' } }, ['provider_busy', 'Provider busy', null]],
  [{ requestStatus: 'paused', errorType: 'constructor' }, ['limit_stop', 'Stopped before finishing', null]],
  [{ finishReason: 'length' }, null],
])('%j', (facts, expected) => {
  const limit = readLimitStop(facts)
  // `limit &&` passes a null on, so the rows without a limit compare null with null.
  expect(limit && [limit.kind, limit.label, limit.detail]).toEqual(expected)
})
