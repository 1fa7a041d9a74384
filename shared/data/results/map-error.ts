/*
 * Makes a `RecordsError` of whatever a call to the store ended with. `errorOfThrown` decides
 * whether a thrown value came from the store. If it did, `storeErrorOfThrown` gives it the store's
 * form and `mapStoreError` picks its code and words. The codes that need other words or a
 * diagnostic have a branch there, and the rest keep what the store said.
 */
import { DatabaseError } from '@quendal/data/connection/errors'
import { parseJson } from '@quendal/kit/parse-json'
import { fieldOf, textFieldOf, textOf } from '@quendal/kit/unknown-value'
import type { RecordsError, StoreError } from '../types'
import { isLostWrite, LOOK_FIRST, MAY_BE_SAVED } from '../wire/lost-write'
import { recordCodeOf, STATEMENT_TIMEOUT } from './codes'
import { plainDoorWords } from './door-words'

/** "Load failed" is how WebKit words a fetch that reached nobody. */
const TRANSPORT_WORDS = /fetch|network|^load failed/i

function unreachable(error: RecordsError, where: string): RecordsError {
  const heard = error.sqlstate ? `the transport answered ${error.sqlstate}` : 'no response'
  return {
    ...error,
    message: 'We could not reach your data.',
    hint: 'Try again.',
    unmapped: true,
    diagnostic: `@quendal/records never reached the store from ${where}: ${heard} — ${error.message}`,
  }
}

/**
 * A diagnostic is added only if the message changed, since otherwise the store's own words are
 * still in `message`. The hint is rewritten without a trace.
 */
function inPlainWords(error: RecordsError, where: string): RecordsError {
  const message = plainDoorWords(error.message, where)
  return {
    ...error,
    ...(message !== error.message && { message, diagnostic: `${where} refused: ${error.message}` }),
    ...(error.hint && { hint: plainDoorWords(error.hint, where) }),
  }
}

/**
 * The store's hint is taken out before the spread, so the result has none. 57014 gets the first
 * wording, 55P03 and 40P01 the second.
 */
function timedOut({ hint: _hint, ...error }: RecordsError, where: string): RecordsError {
  return error.sqlstate === STATEMENT_TIMEOUT
    ? {
        ...error,
        message: 'That took too long, so it was stopped. Nothing was changed.',
        diagnostic: `${where} was canceled at the store's statement timeout: ${error.message}`,
      }
    : {
        ...error,
        message: 'Other work on the same records was in the way. Nothing was changed.',
        diagnostic: `${where} could not get a lock it needed (${error.sqlstate}) after every retry: ${error.message}`,
      }
}

/**
 * Without a response it is open whether the write took effect. The "Try again." of `unreachable`
 * would be wrong here, because a second attempt could write twice.
 */
const lostWrite = (error: RecordsError, where: string): RecordsError => ({
  ...error,
  message: MAY_BE_SAVED,
  hint: LOOK_FIRST,
  unmapped: true,
  diagnostic: `@quendal/records got no response to the write ${where}: ${textOf(error.detail)}`,
})

/** Turns the store's error into the one that pages read. Where its words are replaced, `diagnostic` has them. */
export function mapStoreError({ code: raw, message, details, hint }: StoreError, where: string): RecordsError {
  // Empty parts are left out, so a hint of '' gives no `hint` at all. Details that are JSON become
  // a value whose members can be read, as `staleWriteFacts` does, while a text such as 'Key
  // exists.' stays a text.
  const error: RecordsError = {
    code: recordCodeOf(raw),
    message: message ?? '',
    ...(hint && { hint }),
    ...(raw && { sqlstate: raw }),
    ...(details && { detail: parseJson(details) ?? details }),
  }
  switch (error.code) {
    case 'internal': {
      // `raw` is never empty here, since an absent code leads to `unreachable`.
      const diagnostic = `@quendal/records did not recognize SQLSTATE ${raw} from ${where}; the store's own message is the thing to act on.`
      return { ...error, unmapped: true, diagnostic }
    }
    case 'unreachable':
      return isLostWrite(error) ? lostWrite(error, where) : unreachable(error, where)
    case 'door':
      return inPlainWords(error, where)
    case 'timed_out':
      return timedOut(error, where)
    default:
      return error
  }
}

const messageOf = (thrown: unknown) => textFieldOf(thrown, 'message') || textOf(thrown ?? 'Unknown error')

/** Gives a thrown value the form of a store error. Without a code it means that no response came. */
export function storeErrorOfThrown(thrown: unknown): StoreError {
  // The cause has the store's code, details and hint. The outer message only fills in when the
  // cause has none.
  if (thrown instanceof DatabaseError) return { ...thrown.cause, message: thrown.cause.message ?? thrown.message }
  return {
    code: textFieldOf(thrown, 'code'),
    message: messageOf(thrown),
    details: textFieldOf(thrown, 'details'),
    hint: textFieldOf(thrown, 'hint'),
  }
}

export function errorOfThrown(thrown: unknown, where: string): RecordsError {
  const message = messageOf(thrown)
  // Words count only for a `TypeError`, which is what `fetch` rejects with when no response comes.
  // An ordinary `Error('could not fetch the list')` therefore stays `internal`.
  const isOfStore =
    thrown instanceof DatabaseError ||
    typeof fieldOf(thrown, 'code') === 'string' ||
    (thrown instanceof TypeError && TRANSPORT_WORDS.test(message))
  if (isOfStore) return mapStoreError(storeErrorOfThrown(thrown), where)
  return {
    code: 'internal',
    message,
    unmapped: true,
    diagnostic: `@quendal/records: ${where} threw outside the store.`,
  }
}
