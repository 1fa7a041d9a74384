/*
 * Checks that a failed write is reworded only when it may have been carried out.
 */
import { expect, test } from 'vitest'
import { LOST_WRITE_SENTENCE, WITHOUT_NETWORK, writeResponse } from './lost-write'

// All three have status 0 and no code, so only the message decides which is lost.
test.for([
  ['lost', 'TypeError: Load failed', LOST_WRITE_SENTENCE],
  ['not sent', `TypeError: ${WITHOUT_NETWORK}`, 'We could not reach your data, so nothing was saved.'],
  ['given up by its caller', 'AbortError: The operation was aborted.', 'AbortError: The operation was aborted.'],
])('a write that was %s', ([, message, told]) => {
  expect(writeResponse({ error: { message, code: '' }, status: 0 }).error?.message).toBe(told)
})
