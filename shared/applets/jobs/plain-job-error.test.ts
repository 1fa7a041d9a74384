/*
 * Checks which errors get a sentence for people and which keep their own words. Each row builds an
 * error, names the kind it should be taken for, and compares the whole result, including the
 * diagnostic that preserves the service's words. No kind means that the error comes back
 * unchanged.
 */
import { expect, test } from 'vitest'
import { JOB_ERROR_SENTENCES, type JobErrorKind, plainJobError } from './plain-job-error'

const plain = 'Pick a day first.'

// `newCode` is given only where the code stays as it was, as for 'door' and 'timed_out'; elsewhere
// the kind becomes the code. The rows with 200 and 201 letters stand on both sides of the longest
// message that may pass as plain.
test.for<[code: string, message: string, diagnostic: string, kind: JobErrorKind | undefined, newCode?: string]>([
  ['internal', 'write_note not found in mandate.', '', 'job_unavailable'],
  ['internal', "Mandate 'orders.note': not found", '', 'job_unavailable'],
  ['internal', 'The mandate was retired. Ask its owner.', '', 'job_unavailable'],
  ['internal', 'This is no mandate. The page was not found', '', undefined],
  ['internal', plain, 'no_viable_executor', 'job_misconfigured'],
  ['internal', 'Two tool ids are the same', '', 'job_misconfigured'],
  ['door', 'permission denied for table x', 'HTTP 401', 'sign_in_required', 'door'],
  ['door', plain, '', 'no_access', 'door'],
  ['internal', plain, 'JWT expired', 'no_access'],
  ['unreachable', 'Offline', '', undefined],
  ['timed_out', 'fetch() ended', '', 'unreachable', 'timed_out'],
  ['network_error', plain, '', 'unreachable'],
  ['internal', 'Answered 503', '', 'unreachable'],
  ['internal', 'x'.repeat(200), '', undefined],
  ['internal', 'x'.repeat(201), '', 'run_failed'],
  ['internal', 'The field due_on is null', '', 'run_failed'],
  ['cut_off', 'The provider timed out, and the answer is not whole', '', undefined],
  // What somebody entered was refused: in the store's words for people, and in those for engineers.
  ['invalid_argument', 'Fee takes a number, and 504 words were given', '', undefined],
  ['invalid_argument', 'invalid input syntax for type numeric', '', undefined],
  ['missing_reference', 'insert violates orders.customer_id {x}', '', 'run_failed'],
  ['refused_by_rule', 'null value in column "a"', '', undefined],
  ['stale_write', 'HTTP 409 {}', '', undefined],
])('%s "%s" (%s): %s', ([code, message, diagnostic, kind, newCode = kind]) => {
  // The error starts as not retryable, so a `true` in the result can only come from its kind.
  const error = { code, message, retryable: false, ...(diagnostic && { diagnostic }) }
  const expected = kind && {
    code: newCode,
    message: JOB_ERROR_SENTENCES[kind],
    retryable: kind === 'unreachable' || kind === 'run_failed',
    diagnostic: `${code}: ${message}${diagnostic && ` · ${diagnostic}`}`,
  }
  expect(plainJobError(error)).toEqual(expected ?? error)
  // A second pass must change nothing, or the diagnostic would be wrapped in itself each time an
  // error is handed on.
  expect(plainJobError(plainJobError(error))).toEqual(plainJobError(error))
})
