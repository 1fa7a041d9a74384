// A write can be carried out although its response never arrives. Whoever is then told "Try again." makes a second
// record.
import { isNetError, isNetworkFailure, isOffline } from '@quendal/kit/net-errors'
import { fieldOf } from '@quendal/kit/unknown-value'
import type { WireError } from '../rest/answer'
import { wasNeverSent } from './ask-again'

export const MAY_BE_SAVED = 'No answer came back, so this may have been saved.'
export const LOOK_FIRST = 'Look before you try again.'
export const LOST_WRITE_SENTENCE = `${MAY_BE_SAVED} ${LOOK_FIRST}`

/** The title over a refusal to save. */
export const unsavedTitle = (message: string, otherwise: string) =>
  message.includes(MAY_BE_SAVED) ? 'Perhaps not saved' : otherwise

/** A request that fails like this has not left the computer. */
export const WITHOUT_NETWORK = 'Load failed (no network)'

/** Sends the request. While the engine knows of no network, its failure says so. */
export async function sendOrTellOffline(send: () => Promise<Response>): Promise<Response> {
  const wasOffline = isOffline()
  try {
    return await send()
  } catch (failure) {
    // Where the network has come back meanwhile, the request may have found it.
    if (!wasOffline || !isOffline() || !(failure instanceof TypeError)) throw failure
    throw new TypeError(WITHOUT_NETWORK, { cause: failure })
  }
}

/** No response came (0), or a gateway gave up on the one that it had passed the request to. */
const WITHOUT_RESPONSE: readonly unknown[] = [0, 502, 504, 524]

/** Whether a request that ended in this may have been carried out. A silent network ends in a time limit. */
export const isUnanswered = (failure: unknown): boolean =>
  isNetworkFailure(failure) || isNetError(failure) || WITHOUT_RESPONSE.includes(fieldOf(failure, 'status'))

interface WriteResponse {
  readonly error?: Partial<WireError> | null
  readonly status?: number
}

function isLost(error: Partial<WireError>, status = 0): boolean {
  if (error.code || !WITHOUT_RESPONSE.includes(status) || wasNeverSent(error)) return false
  if (error.message?.includes(WITHOUT_NETWORK)) return false
  // Whoever has given up a write knows about it.
  return !error.message?.startsWith('AbortError')
}

/** The response to a write. If there was none, its error says so in words for people, and keeps its own as details. */
export function writeResponse<Response extends WriteResponse>(response: Response): Response {
  const { error } = response
  if (!error || !isLost(error, response.status)) return response
  const details = [error.message, error.details].filter(Boolean).join('\n')
  return { ...response, error: { ...error, message: LOST_WRITE_SENTENCE, details, hint: LOOK_FIRST } }
}

export const isLostWrite = (error: Partial<WireError> | null | undefined) => error?.message === LOST_WRITE_SENTENCE
