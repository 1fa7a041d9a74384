import type { JobRunRef } from '../../contract'

interface MessageFacts {
  /** The message's run, once the service is known to have it. */
  readonly arrived: JobRunRef | null | undefined
  /** What has come of that run hasn't been shown yet. */
  readonly isNews: boolean
  /** The message begins the conversation with what a form held, which only a new run takes. */
  readonly isFormAgain: boolean
  /** The conversation that it belongs to; nothing before its first run. */
  readonly conversation: JobRunRef | null
}

type NextStep =
  | { readonly step: 'join' | 'retry'; readonly run: JobRunRef }
  | { readonly step: 'continue'; readonly conversation: JobRunRef }
  | { readonly step: 'begin' }

/** How a message gets its answer, whether it is sent for the first time or once more. */
export function nextStepOf({ arrived, isNews, isFormAgain, conversation }: MessageFacts): NextStep {
  if (isFormAgain) return { step: 'begin' }
  if (arrived) return { step: isNews ? 'join' : 'retry', run: arrived }
  return conversation ? { step: 'continue', conversation } : { step: 'begin' }
}
