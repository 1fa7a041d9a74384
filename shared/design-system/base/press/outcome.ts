import { isAbort } from '@quendal/kit/is-abort'
import { fieldOf } from '@quendal/kit/unknown-value'

export type PressOutcome = { readonly value: unknown } | { readonly cause: unknown }

type Verdict = { readonly is: 'success' | 'aborted' } | { readonly is: 'failure'; readonly cause?: unknown }

export const isPromise = (value: unknown): value is PromiseLike<unknown> => typeof fieldOf(value, 'then') === 'function'

export const causeOfRejection = (reason: unknown): unknown => reason ?? new Error('The action failed.')

/** An action may also say in its result that it failed, in the ways that our clients answer. */
export function verdictOf(outcome: PressOutcome): Verdict {
  const failure = (cause: unknown): Verdict => (isAbort(cause) ? { is: 'aborted' } : { is: 'failure', cause })
  if ('cause' in outcome) return failure(outcome.cause)

  const { value } = outcome
  const error = fieldOf(value, 'error')
  if (error) return failure(error)
  const refused =
    [value, fieldOf(value, 'ok'), fieldOf(value, 'success')].includes(false) ||
    fieldOf(fieldOf(value, 'meta'), 'requestStatus') === 'rejected'
  return { is: refused ? 'failure' : 'success' }
}
