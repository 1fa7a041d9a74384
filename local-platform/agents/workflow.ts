/*
 * Simulates a workflow run that reports through an event log. The constructor starts the work in
 * the background; it passes through the nodes with a pause in each, then ends the run as completed
 * or failed. `cancel` can end it earlier. Both go through `#end`, and `status` keeps a run from
 * ending twice.
 */
import { nap } from '@quendal/kit/nap'
import { textFieldOf } from '@quendal/kit/unknown-value'
import type { Lives } from '../lives'
import { Log } from './log'

interface WorkflowEvent {
  readonly seq: number
  readonly event_type: string
  readonly payload: Readonly<Record<string, unknown>>
}

/** The event as one record, as streams carry it. */
export const recordOf = ({ event_type, payload }: WorkflowEvent) => ({ ...payload, event: event_type })

const NODES = ['collect', 'weigh', 'write']

/** How many lines of an answer a step of a workflow takes. */
const LINES_PER_STEP = 20

/** A run with an event log instead of an answer stream. The workflow "failing" fails. */
export class WorkflowRun {
  readonly id: string = crypto.randomUUID()
  readonly log = new Log<WorkflowEvent>()
  status: 'running' | 'completed' | 'failed' | 'cancelled' = 'running'
  answer: { readonly value: unknown } | null = null
  error: string | null = null
  readonly #stop = new AbortController()

  constructor(workflow: string, inputs: unknown, lives: Lives) {
    // Not awaited, but the part before the first pause still runs inside the constructor, so the
    // first two events are told before the caller has the run.
    void this.#work(workflow, textFieldOf(inputs, 'user_input'), lives)
  }

  #tell(event_type: string, payload: object = {}) {
    this.log.push({ seq: this.log.entries.length + 1, event_type, payload: { run_id: this.id, ...payload } })
  }

  async #work(workflow: string, asked: string, lives: Lives) {
    this.#tell('run_started')
    for (const node of NODES) {
      this.#tell('node_started', { node_id: node })
      await nap(lives.answerLine * LINES_PER_STEP * 1000, this.#stop.signal).catch(() => {})
      // A rejected pause is swallowed above, so this check alone stops a cancelled run from
      // telling more events after its end.
      if (this.status !== 'running') return
      this.#tell('node_completed', { node_id: node })
    }
    if (workflow === 'failing') this.#end('failed', 'run_failed', 'The last step found nothing to write about.')
    else {
      this.answer = { value: asked || 'Done.' }
      this.#end('completed', 'run_completed')
    }
  }

  #end(status: WorkflowRun['status'], event: string, error: string | null = null) {
    this.status = status
    this.error = error
    this.#tell(event, { ...(error && { error }) })
    this.log.end()
  }

  cancel(): void {
    if (this.status !== 'running') return
    // The status changes before the abort, so the work finds the run ended when it wakes.
    this.#end('cancelled', 'run_cancelled')
    this.#stop.abort()
  }
}
