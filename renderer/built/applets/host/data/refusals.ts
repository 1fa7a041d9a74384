import { DatabaseError } from '@quendal/data/connection/errors'
import type { DataPortError } from '@quendal/data/entity'
import { errorOfThrown } from '@quendal/data/results'
import { isLostWrite } from '@quendal/data/wire/lost-write'
import { messageOf } from '@quendal/kit/message-of'
import { textFieldOf } from '@quendal/kit/unknown-value'

export interface DataRefusal {
  readonly ok: false
  readonly error: DataPortError
}

export const refused = (
  code: DataPortError['code'],
  message: string,
  more?: Partial<Pick<DataPortError, 'hint' | 'detail' | 'diagnostic'>>,
): DataRefusal => ({ ok: false, error: { code, message, ...more } })

export const noSuchSource = (alias: string) => refused('not_found', `This Applet has no data source called "${alias}".`)

/** Every refusal to save ends in it, so that nobody types anything twice. */
export const STILL_HERE = 'What you entered is still here.'
export const SIGN_IN_TO_SAVE = refused('door', `Sign in to save. ${STILL_HERE}`)

/** Not that something may have been saved: on the way there, nothing of theirs is. */
export const NOT_REACHED = 'We could not reach your data.'

/** What people read of a failure on the way to the data. None of these steps saves what somebody entered. */
export function wordsOfFailure(failure: unknown): string {
  if (!(failure instanceof DatabaseError)) return textFieldOf(failure, 'message') || messageOf(failure)
  return isLostWrite(failure.cause) ? NOT_REACHED : errorOfThrown(failure, 'applet data').message
}

/** A failure that no port has answered. */
export const unreachable = (failure: unknown) =>
  refused('unreachable', wordsOfFailure(failure), { diagnostic: messageOf(failure) })
