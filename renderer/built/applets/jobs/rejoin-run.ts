// Follows a run again whose stream was lost, or that began before this page.
import { type AppletResult, appletRefusal, type JobRunRef, runStatusOf } from '@quendal/applets/contract'
import type { OrvekTransport } from '@quendal/backend/transport'
import type { OpenStream } from '@quendal/intelligence/follow'
import { isQueued, readOperation, rejoinOperation } from '@quendal/intelligence/operations'
import { readLiveStreamUnavailable } from '@quendal/intelligence/requests'
import { followWorkflowRun } from '@quendal/intelligence/workflow'
import { fieldOf, isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import { FollowedRun, readingFailed } from './followed-run'
import { jobRefusal } from './job-errors'
import { readJobInputs } from './job-inputs'
import { runAnswerOf } from './run-answer'
import type { RunEngineStarter } from './run-engine-starter'
import type { RunVoice } from './run-events'
import { readRunResult } from './run-result'

interface Rejoining {
  readonly engine: RunEngineStarter
  readonly transport: OrvekTransport
  readonly ref: JobRunRef
  /** Begins the run's history anew. */
  speak(): RunVoice
}

const JOINED: AppletResult = { ok: true, data: null }
const QUEUED = appletRefusal('run_queued', 'This job is waiting to start.', {
  retryable: true,
})

const isUnknownYet = (failure: unknown) => fieldOf(failure, 'status') === 404

/** A run that waits for its turn has no stream yet. */
async function openStream({ transport, ref: { requestId } }: Rejoining): Promise<OpenStream | 'queued'> {
  const wire = new AbortController()
  const open = async () => ({ ...(await rejoinOperation(transport, requestId, { signal: wire.signal })), wire })
  try {
    return await open()
  } catch (failure) {
    if (isQueued(failure)) return 'queued'
    if (!isUnknownYet(failure)) throw failure
    if (isQueued(await readOperation(transport, requestId))) return 'queued'
    return open()
  }
}

function begin({ transport, speak }: Rejoining) {
  const run = new FollowedRun(transport)
  const voice = speak()
  run.speakAs(voice)
  run.tell({ type: 'status', status: 'rejoined' })
  return { run, voice }
}

async function followStream(rejoining: Rejoining, stream: OpenStream): Promise<void> {
  const { requestId, conversationId, mandateKey, organizationId } = rejoining.ref
  const { run, voice } = begin(rejoining)
  const viewerId = crypto.randomUUID()
  const request = { requestId, conversationId, mandateKey, organizationId, viewerId, stream, onEnvelope: run.take }
  try {
    await run.follow(await rejoining.engine.join(request, voice.signal), voice)
  } catch (failure) {
    run.tell({ type: 'error', error: readingFailed(failure) })
  }
}

const endedBy = (code: string, message: string) => ({ code, message, retryable: false })

/** The run has ended, or nobody tells of it any more. Its saved result says the rest. */
async function tellResult({ transport, ref }: Rejoining, run: FollowedRun): Promise<void> {
  try {
    const answer = await readRunResult(transport, ref.requestId)
    const { status, text, envelope } = runAnswerOf(answer).data
    const asked = fieldOf(answer, 'needs_input')
    // Listeners have dropped the text that they had, so the saved one is told unless new text has come.
    const tellText = () => !run.hasText && text !== '' && run.tell({ type: 'text', delta: text })
    if (isRecord(asked)) run.tell({ type: 'needs_input', inputs: readJobInputs(asked.inputs) })
    else if (status === 'cancelled') {
      // The text of a cancelled run is the part of the answer that there was, and not a reason.
      tellText()
      return run.tell({ type: 'error', error: endedBy('run_cancelled', `The run ${status}.`) })
    } else if (runStatusOf(status) === 'failed') {
      return run.tell({ type: 'error', error: endedBy('run_failed', text || `The run ${status}.`) })
    } else if (status !== 'running') {
      tellText()
      run.tell({ type: 'result', envelope })
    }
    run.tell({ type: 'status', status })
  } catch (failure) {
    run.tell({ type: 'error', error: readingFailed(failure) })
  }
}

async function followWorkflow(rejoining: Rejoining, runId: string | null): Promise<void> {
  const { run, voice } = begin(rejoining)
  const { signal } = voice
  if (runId !== null) {
    await followWorkflowRun(rejoining.transport, runId, {
      signal,
      onEvent: (event) =>
        run.take({ event: stringOrEmpty(event.event), data: isRecord(event.data) ? event.data : event }),
    })
    if (signal.aborted) return
    run.close()
  }
  await tellResult(rejoining, run)
}

/** Answers as soon as the run is followed again; what it brings comes as events. */
export async function rejoinRun(rejoining: Rejoining): Promise<AppletResult> {
  try {
    const stream = await openStream(rejoining)
    if (stream === 'queued') return QUEUED
    void followStream(rejoining, stream)
    return JOINED
  } catch (failure) {
    const elsewhere = readLiveStreamUnavailable(failure)
    if (!elsewhere) return jobRefusal(failure)
    void followWorkflow(rejoining, elsewhere.ended ? null : elsewhere.runId || rejoining.ref.conversationId)
    return JOINED
  }
}
