import type { RecordsResult } from '@quendal/records'
import { ownRefusal } from '../refusals'

const SILENT_AFTER_MS = 30_000

export interface Patience {
  /** Obeyed between two batches, and at once while the store doesn't answer. */
  readonly stop?: AbortSignal
  /** Told when the store has not answered for a while, and again when it does. */
  onSilence?(isSilent: boolean): void
}

export const NO_ANSWER = ownRefusal(
  'unreachable',
  'The service did not answer.',
  'Go on when you are ready. No row comes twice.',
)

/**
 * The answer to a request. Requests have no time limit, and one that is silent may still arrive. So only the person
 * gives it up, and not before it has been silent for a while.
 */
export async function answerOrStop<Data>(
  request: Promise<RecordsResult<Data>>,
  { stop, onSilence }: Patience,
): Promise<RecordsResult<Data>> {
  const { promise: givenUp, resolve } = Promise.withResolvers<RecordsResult<Data>>()
  let isSilent = false
  const giveUp = () => {
    if (isSilent && stop?.aborted) resolve({ ok: false, error: NO_ANSWER })
  }
  const timer = setTimeout(() => {
    isSilent = true
    onSilence?.(true)
    giveUp()
  }, SILENT_AFTER_MS)
  stop?.addEventListener('abort', giveUp)
  try {
    return await Promise.race([request, givenUp])
  } finally {
    clearTimeout(timer)
    stop?.removeEventListener('abort', giveUp)
    if (isSilent) onSilence?.(false)
  }
}
