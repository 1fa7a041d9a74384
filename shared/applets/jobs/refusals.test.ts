/*
 * Checks what applets are told when a data port refuses. Some refusals are written out as the port
 * words them, others are made by `mapStoreError` from raw store errors, and all go through
 * `appletErrorOf`. A lost read may be tried again, but a lost write may not, since it could save
 * twice.
 */
import type { DataPortError } from '@quendal/data/entity'
import { mapStoreError } from '@quendal/data/results'
import { LOST_WRITE_SENTENCE } from '@quendal/data/wire/lost-write'
import { expect, test } from 'vitest'
import { appletErrorOf } from './refusals'

test.for<[what: string, refusal: DataPortError, message: string, retryable: boolean]>([
  [
    "the port's own words stay as they are",
    { code: 'invalid_argument', message: 'This table has no column "due_on".', hint: 'Nothing was saved.' },
    'This table has no column "due_on".',
    false,
  ],
  [
    "the store's are put into words for people",
    mapStoreError({ code: '23503', message: 'insert on custom.records violates fk_customer' }, 'recordWrite'),
    'That points at something that is not there. Pick something that is still there.',
    false,
  ],
  [
    'no answer to a read may pass',
    mapStoreError({ message: 'Failed to fetch' }, 'list'),
    'We could not reach your data.',
    true,
  ],
  [
    'no answer to a write may mean that it was saved',
    mapStoreError({ message: LOST_WRITE_SENTENCE }, 'recordWrite'),
    'No answer came back, so this may have been saved. Look before you try again.',
    false,
  ],
])('%s', ([, refusal, message, retryable]) => {
  // The code must pass through unchanged. The diagnostic, where the hint and replaced words go, is
  // not compared.
  expect(appletErrorOf(refusal)).toMatchObject({ code: refusal.code, message, retryable })
})
