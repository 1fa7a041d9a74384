/*
 * Tells timeouts and lost connections apart from other failures, by known codes and by searching
 * the caller's message together with the error's own.
 */
import { fieldOf } from '../../values/unknown-value'
import { isOffline } from '../net-errors'
import { errorMessageText } from './message'
import { isOfflineText } from './rules'

const STATEMENT_TIMEOUT_STATE = '57014'

/** Whether the database stopped a statement for taking too long. */
export function isTimedOutError(error: unknown, message?: string | null, code?: unknown): boolean {
  return (
    [code, fieldOf(error, 'code')].some((known) => known === STATEMENT_TIMEOUT_STATE || known === 'timed_out') ||
    fieldOf(error, 'sqlstate') === STATEMENT_TIMEOUT_STATE ||
    /canceling statement due to statement timeout/i.test(allSaid(error, message))
  )
}

export function isOfflineError(error: unknown, message?: string | null): boolean {
  // While isOffline() holds, every failure counts as offline, whatever its text says.
  return isOffline() || isOfflineText(allSaid(error, message))
}

export function isOfflineOrTimedOutText(text: string): boolean {
  return isOfflineError(undefined, text) || isTimedOutError(undefined, text)
}

/**
 * Joining both texts keeps a caller's friendlier message from hiding telling words inside the
 * error.
 */
function allSaid(error: unknown, message: string | null | undefined): string {
  return `${message ?? ''} ${errorMessageText(error)}`
}
