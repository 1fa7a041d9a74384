import { failure } from '@quendal/data/results/result'
import type { RecordCode, RecordsError, RecordsFailure } from '@quendal/data/types'
import { isOffline } from '@quendal/kit/net-errors'
import { ownValue } from '@quendal/kit/own-key'
import { isQuietAnswer } from '@quendal/kit/quiet-answer'

export interface RecordsErrorReport {
  readonly code: RecordCode
  readonly message: string
  readonly hint?: string
  /** The operation's label. */
  readonly where: string
  /** A short account of the question, where it timed out. */
  readonly asked?: string
}

export type RecordsErrorReporter = (report: RecordsErrorReport) => void

/** Outcomes of ordinary work, which a screen shows and nobody has to mend. */
const EXPECTED_CODES: readonly RecordCode[] = [
  'stale_write',
  'refused_by_rule',
  'not_found',
  'already_exists',
  'needs_approval',
]

/** Reads that their callers can do without. */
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

/** Reports the error and answers it, whatever the reporter does. */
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
