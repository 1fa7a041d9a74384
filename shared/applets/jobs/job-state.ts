import {
  type AppletError,
  type JobInput,
  type JobRunEvent,
  type JobRunRef,
  type JobStatus,
  type KindEnvelope,
  runStatusOf,
} from '../contract'
import { plainJobError } from './plain-job-error'

export interface JobState {
  readonly ref: JobRunRef | null
  readonly status: JobStatus
  readonly error: AppletError | null
  /** As much of the answer as has arrived. */
  readonly text: string
  readonly result: KindEnvelope | null
  /** What a run that waits asks for. */
  readonly inputs: readonly JobInput[]
}

export const IDLE_JOB: JobState = { ref: null, status: 'idle', error: null, text: '', result: null, inputs: [] }

export const RUN_FAILED: AppletError = { code: 'run_failed', message: 'This run failed.', retryable: true }

export type JobStep =
  | { readonly type: 'reset' | 'status'; readonly status: JobStatus }
  /** `unanswered`: what was answered did not get through, so the question is still open. */
  | { readonly type: 'fail' | 'queued' | 'unanswered'; readonly error: AppletError }
  | { readonly type: 'started'; readonly ref: JobRunRef }
  /** What the run has answered while nobody was listening. */
  | { readonly type: 'catch-up'; readonly text: string; readonly envelope: KindEnvelope | null }
  | { readonly type: 'event'; readonly event: JobRunEvent }

function afterStatus(state: JobState, status: string): JobState {
  // After this the run's events come again from the first.
  if (status === 'rejoined') return { ...state, status: 'running', text: '', error: null, inputs: [] }
  const meaning = runStatusOf(status)
  if (meaning === 'done') return { ...state, status: 'done' }
  if (meaning === 'failed') return { ...state, status: 'error', error: state.error ?? RUN_FAILED }
  // The question came before, and is still open.
  if (status === 'waiting_input') return { ...state, status: 'needs_input' }
  return state.status === 'done' ? state : { ...state, status: 'running' }
}

function afterEvent(state: JobState, event: JobRunEvent): JobState {
  switch (event.type) {
    case 'text':
      return { ...state, text: state.text + event.delta }
    case 'status':
      return afterStatus(state, event.status)
    case 'needs_input':
      return { ...state, status: 'needs_input', inputs: event.inputs }
    case 'result':
      return { ...state, status: 'done', result: event.envelope }
    case 'error':
      return { ...state, status: 'error', error: plainJobError(event.error) }
  }
}

export function jobStateStep(state: JobState, step: JobStep): JobState {
  switch (step.type) {
    case 'reset':
      return { ...IDLE_JOB, status: step.status }
    case 'status':
      return { ...state, status: step.status }
    case 'fail':
      return { ...state, status: 'error', error: plainJobError(step.error) }
    case 'queued':
      return { ...state, status: 'queued', error: plainJobError(step.error) }
    case 'unanswered':
      return { ...state, status: 'needs_input', error: plainJobError(step.error) }
    case 'started':
      return { ...state, ref: step.ref, status: 'running', error: null }
    case 'catch-up':
      if (state.status === 'done') return state
      return { ...state, status: 'done', result: step.envelope, text: step.text || state.text }
    case 'event':
      return afterEvent(state, step.event)
  }
}

/** Whether the run has ended with this event. It goes on after a question, and when only its stream was lost. */
export function endsRun(event: JobRunEvent): boolean {
  if (event.type === 'status') return runStatusOf(event.status) !== 'open'
  return event.type === 'result' || (event.type === 'error' && !isStreamLost(event))
}

/** The run goes on at the server, where it can be followed again. */
export const isStreamLost = (event: JobRunEvent) => event.type === 'error' && event.error.code === 'stream_ended'
