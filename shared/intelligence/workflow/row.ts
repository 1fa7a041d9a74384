/*
 * Turns the saved row of a run into an outcome. `probeRunRow` takes one look and gives null for
 * anything unsettled, while `readRunRow` always comes back with an outcome, rereading only if the
 * run is known to be complete. Both judge the row through `outcomeOf` and can be given another way
 * to read it.
 */
import { classifyTransportError } from '@quendal/backend'
import type { OrvekTransport } from '@quendal/backend/transport'
import { nap } from '@quendal/kit/nap'
import { fieldOf, jsonOf, textFieldOf } from '@quendal/kit/unknown-value'
import { encodePathSegment, requestAgentJson } from '../streams'
import { rowError, type WorkflowOutcome, workflowEndWords } from './ends'

/**
 * Waits between the rereads: five reads at most, with 3750 ms of waiting in all.
 */
const RUN_ROW_REREAD_MS: readonly number[] = [250, 500, 1000, 2000]

export type ReadRow = (runId: string, signal?: AbortSignal) => Promise<unknown>

interface RowOptions {
  /** The run has said that it is complete, so its row will say so too. */
  readonly completed?: boolean
  readonly signal?: AbortSignal
  readonly row?: ReadRow
}

const failed = (kind: string, message: string): WorkflowOutcome => ({ phase: 'failed', problem: { kind, message } })

const STILL_RUNNING = "The workflow's events stopped arriving before it finished; it may still be running."

const UNSETTLED = 'unsettled'

function outcomeOf(row: unknown): WorkflowOutcome | typeof UNSETTLED {
  // Case and outer blanks don't count: " Cancelled " becomes 'cancelled', with the kind
  // 'run_cancelled' and the phase 'stopped'.
  const status = textFieldOf(row, 'status').trim().toLowerCase()
  if (['failed', 'errored', 'cancelled'].includes(status)) {
    const kind = `run_${status}`
    const problem = { kind, message: workflowEndWords(rowError(row), kind) }
    return { phase: status === 'cancelled' ? 'stopped' : 'failed', problem }
  }
  // A row with an empty status counts as complete, just as 'completed' does; any other word, such
  // as 'running', leaves it open.
  if (status !== '' && status !== 'completed') return UNSETTLED
  const value = fieldOf(fieldOf(row, 'answer'), 'value') ?? null
  // A string is taken as it is, null gives an empty text, and other values are shown as JSON.
  const text = typeof value === 'string' ? value : value === null ? '' : (jsonOf(value) ?? '')
  return { phase: 'complete', text, value }
}

const reader =
  (transport: OrvekTransport): ReadRow =>
  (runId, signal) =>
    requestAgentJson(transport, `/runs/${encodePathSegment(runId)}`, { signal })

/** Looks whether the saved row has an end; null while it hasn't, or can't be read. */
export async function probeRunRow(
  transport: OrvekTransport,
  runId: string,
  { signal, row = reader(transport) }: RowOptions = {},
): Promise<WorkflowOutcome | null> {
  // The next look may succeed.
  const read = await row(runId, signal).catch(() => UNSETTLED)
  const outcome = read === UNSETTLED ? UNSETTLED : outcomeOf(read)
  return outcome === UNSETTLED ? null : outcome
}

/** How the run has ended, by its saved row. It never throws. */
export async function readRunRow(
  transport: OrvekTransport,
  runId: string,
  { completed = false, signal, row = reader(transport) }: RowOptions = {},
): Promise<WorkflowOutcome> {
  const kind = completed ? 'result_unreadable' : 'follow_dropped'
  try {
    // The closing null stands for the last read, after which there is no more waiting.
    for (const wait of [...RUN_ROW_REREAD_MS, null]) {
      const read = await row(runId)
      const outcome = outcomeOf(read)
      if (outcome !== UNSETTLED) return outcome
      // Without word that the run is complete, an open row may stay open for long, so one read has
      // to do.
      if (!completed) return failed(kind, STILL_RUNNING)
      // After an abort the next read that is still unsettled is the last one.
      if (wait === null || signal?.aborted) {
        const status = textFieldOf(read, 'status')
        const words = `The workflow finished, but its saved record still says "${status}", so its answer was not read.`
        return failed(kind, words)
      }
      await nap(wait, signal).catch(() => {})
    }
  } catch (failure) {
    return failed(kind, classifyTransportError(failure).message)
  }
  return failed(kind, STILL_RUNNING)
}
