import type { JobInput, JobRunEvent } from '@quendal/applets/contract'

export interface RunButtonState {
  readonly phase: string
  readonly text: string
  readonly error: string
  readonly afterReload?: boolean
  /** What a run that waits asks for. */
  readonly inputs: readonly JobInput[]
}

export interface RunResult {
  readonly status?: string
  readonly note?: string
}

/** How a run button goes on with what its run tells. */
export function runModel() {
  const idle: RunButtonState = { phase: 'idle', text: '', error: '', inputs: [] }

  function after(state: RunButtonState, event: JobRunEvent): RunButtonState {
    switch (event.type) {
      case 'text':
        return { ...state, phase: 'streaming', text: state.text + event.delta }
      case 'needs_input':
        return { ...state, phase: 'waiting', inputs: event.inputs }
      case 'status':
        // All that has happened is told again.
        if (event.status === 'rejoined') return { ...idle, phase: 'running' }
        return event.status === 'queued' ? { ...state, phase: 'queued' } : state
      default:
        // The host says what came of the run, and joins it again when only its stream was lost.
        return state
    }
  }
  /** The button's state for the result of a run. */
  function endOf({ status = '', note = '' }: RunResult): Pick<RunButtonState, 'phase' | 'error'> {
    if (/^(?:error|failed|cancell?ed|cut_off)$/.test(status))
      return { phase: 'failed', error: note || 'This run failed.' }
    return { phase: /input$/.test(status) ? 'waiting' : 'completed', error: '' }
  }
  /** Whether the run has come to its end with this. Its stream may be lost long before. */
  const isEnd = (event: JobRunEvent) =>
    event.type === 'result' || (event.type === 'error' && event.error.code !== 'stream_ended')

  return { idle, after, endOf, isEnd }
}
