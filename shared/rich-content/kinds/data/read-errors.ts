/*
 * Reads the code and the message out of a failed kind read, whatever was thrown, and tells whether
 * the failure means that access was refused.
 */
import { DatabaseError } from '@quendal/data/connection/errors'
import { fieldOf, textFieldOf, textOf } from '@quendal/kit/unknown-value'

/** The database's code for a read that the person has no right to. */
export const ACCESS_REFUSED_CODE = '42501'

export function kindReadErrorCode(error: unknown): string | undefined {
  return textFieldOf(error instanceof DatabaseError ? error.cause : error, 'code') || undefined
}

export function kindReadErrorMessage(error: unknown): string {
  if (error instanceof DatabaseError) return error.cause.message ?? error.message
  return error instanceof Error ? error.message : textOf(error)
}

export function isAccessRefusalError(error: unknown): boolean {
  // An explicit boolean settles the answer, so `false` wins even over a matching code. Any other
  // value falls through to the code and the words.
  const refused = fieldOf(error, 'refused')
  if (typeof refused === 'boolean') return refused
  return (
    kindReadErrorCode(error) === ACCESS_REFUSED_CODE ||
    /permission denied/i.test(error instanceof Error ? error.message : textOf(error))
  )
}
