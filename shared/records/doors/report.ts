import { failure } from '@quendal/data/results/result'
import type { RecordCode, RecordsError, RecordsFailure } from '@quendal/data/types'
import { isOffline } from '@quendal/kit/net-errors'
import { ownValue } from '@quendal/kit/own-value'
import { isQuietAnswer } from '@quendal/kit/quiet-answer'

export interface RecordsErrorReport {
  readonly code: RecordCode
  readonly message: string
  readonly hint?: string
  /** The operation's label. */
  readonly where: string
  /** What was asked, in short, when the call timed out. */
  readonly asked?: string
}

export type RecordsErrorReporter = (report: RecordsErrorReport) => void

/** Refusals that belong to ordinary work. A screen shows them, and no engineer has to look at them. */
const EXPECTED_CODES: readonly RecordCode[] = [
  'stale_write',
  'refused_by_rule',
  'not_found',
  'already_exists',
  'needs_approval',
]

/** Some reads are not vital. The note says what holds when the store cannot be reached for one. */
const UNREACHABLE_NOTES: Record<string, string> = {
  recordsLimits: 'the built-in limits stand',
  'recordRead.version': 'the record is read without its version',
}

function reportToConsole({ code, message, hint, where, asked }: RecordsErrorReport): void {
  const line = `[@quendal/records] ${where}: ${code} — ${message}${hint ? ` (${hint})` : ''}${asked ? ` · asked ${asked}` : ''}`
  const note = code === 'unreachable' && (isOffline() ? 'this computer is offline' : ownValue(UNREACHABLE_NOTES, where))
  if (note) console.info(`${line} · ${note}`)
  else if (EXPECTED_CODES.includes(code) || isQuietAnswer(message)) console.info(line)
  else console.error(line)
}

export const recordsErrorReporter = (onError?: RecordsErrorReporter): RecordsErrorReporter => onError ?? reportToConsole

/** Reports the error and returns it as a failure, even if the reporter throws. */
export function reported(
  report: RecordsErrorReporter,
  error: RecordsError,
  where: string,
  asked?: string,
): RecordsFailure {
  const { code, message, hint } = error
  try {
    report({ code, message, ...(hint && { hint }), where, ...(asked && { asked }) })
  } catch (thrown) {
    console.error(`[@quendal/records] ${where}: the error reporter threw`, thrown)
  }
  return failure(error)
}
