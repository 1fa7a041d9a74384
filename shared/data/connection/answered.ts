import { textFieldOf } from '@quendal/kit/unknown-value'
import type { WireError } from '../rest/answer'
import { DatabaseError, DoorRefusedError, IncompleteReadError } from './errors'

export type DoorAnswer<Data = unknown> =
  | { readonly data: Data; readonly error: null; readonly status?: undefined }
  | { readonly data: null; readonly error: WireError; readonly status?: number }

const failed = (message: string, code: string, details: string | null = null) => ({
  data: null,
  error: { message, code, details, hint: null },
})

/** Returns a door's data or its failure in one record. Any other error is a programming error, and is thrown. */
export async function answered<Data>(run: () => PromiseLike<Data>): Promise<DoorAnswer<Data>> {
  try {
    return { data: await run(), error: null }
  } catch (failure) {
    if (failure instanceof DatabaseError) {
      return { data: null, error: failure.cause, ...(failure.status !== undefined && { status: failure.status }) }
    }
    const name = textFieldOf(failure, 'name')
    if (name === 'AbortError' || name === 'TimeoutError')
      return failed(`${name}: ${textFieldOf(failure, 'message')}`, '')
    if (failure instanceof DoorRefusedError) {
      if (failure.code) return failed(failure.message, failure.code)
      if (failure.signedOut) return failed(failure.message, 'DOOR', 'signed_out')
    } else if (!(failure instanceof IncompleteReadError)) throw failure
    // The caller shows an ordinary failure, so this line is all that tells engineers of the defect.
    console.error('[@quendal/data] door defect', failure)
    return failed(failure.message, 'DOOR')
  }
}
