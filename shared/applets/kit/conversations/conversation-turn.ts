import type {
  AppletError,
  AppletResult,
  JobRunAnswer,
  JobRunRef,
  JobRunView,
  MessageSending,
  PastTurns,
} from '../../contract'
import { CUT_OFF, runStatusOf } from '../../contract'
import { IDLE_JOB, type JobState, jobStateStep, RUN_FAILED } from '../../jobs/job-state'

export type Variables = Readonly<Record<string, unknown>>

/** What whoever writes a message keeps of it until the service has it. */
export interface WrittenMessage extends Pick<MessageSending, 'onSent'> {
  /** The conversation that it begins has this id too. */
  readonly id?: string
  readonly onArrived?: () => unknown
}

/** What a person said, and what came of it. */
export interface ConversationTurn extends Pick<JobRunView, 'answer'> {
  readonly id: string
  readonly userInput: string
  readonly variables?: Variables
  /** The id for the conversation that this message begins. */
  readonly conversationId?: string
  readonly written?: WrittenMessage
  /** The id of the last request for this message, as long as the service has not answered it. */
  readonly asked?: string | undefined
  /** The run that the service has for this message. */
  readonly arrived?: JobRunRef
  readonly run: JobState
  /** Has a message answered that failed, or sends it again in its place. */
  readonly retry?: () => unknown
}

export const STOPPED: AppletError = { code: 'stopped', message: 'You stopped this answer.', retryable: true }

/** A message that the service has is answered again only while it is the last. */
export const mayTryAgain = ({ run, arrived }: ConversationTurn, isLast: boolean): boolean =>
  run.status === 'error' && (isLast || !arrived)

/** It failed before any request for it had left. */
export const wasNeverSent = ({ run, arrived, asked }: ConversationTurn): boolean =>
  run.status === 'error' && !arrived && !asked

/** What there is of its answer stays, and the next message goes on from there. */
export const wasCutOff = ({ run }: ConversationTurn) => run.error?.code === CUT_OFF

export const wasStopped = (turn: ConversationTurn | undefined) => turn?.run.error?.code === STOPPED.code

function failureOf({ status, note }: JobRunAnswer): AppletError {
  if (note) return { ...RUN_FAILED, ...(status === CUT_OFF && { code: CUT_OFF }), message: note }
  return status === 'cancelled' ? STOPPED : RUN_FAILED
}

/** What a run from before has come to; nothing while it goes on. */
export function endedStateOf(ref: JobRunRef, answer: JobRunAnswer): JobState | undefined {
  const { status, text, envelope } = answer
  const started = jobStateStep(IDLE_JOB, { type: 'started', ref })
  const meaning = runStatusOf(status)
  if (envelope || meaning === 'done') return jobStateStep(started, { type: 'catch-up', text, envelope })
  if (meaning !== 'failed') return undefined
  return jobStateStep({ ...started, text }, { type: 'fail', error: failureOf(answer) })
}

/** The conversation of a run as a service has it that doesn't tell what was said. */
export const onlyTurnOf = ({ requestId }: JobRunRef, read: AppletResult<JobRunAnswer>): AppletResult<PastTurns> =>
  read.ok ? { ok: true, data: { turns: [{ ...read.data, requestId, userInput: '' }], hasEarlier: false } } : read
