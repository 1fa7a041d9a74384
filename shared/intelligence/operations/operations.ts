import { queryString } from '@quendal/backend/address'
import type { OrvekTransport } from '@quendal/backend/transport'
import { OrvekApiError } from '@quendal/backend/wire'
import { nap } from '@quendal/kit/nap'
import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import { encodePathSegment, postAndOpenStream, type ReadOptions, type RunStream, requestAgentJson } from '../streams'

/** A run as the service's runtime knows it. Only what is read of it stands here. */
export interface RuntimeOperation {
  readonly request_id?: string | null
  /** The first request of a chain of runs. */
  readonly root_request_id?: string | null
  readonly status?: string | null
  readonly is_terminal?: boolean
  readonly waiting_input?: boolean
  readonly execution_id?: string | null
  readonly last_event_seq?: number | null
  readonly error?: { readonly message?: string } | null
}

export interface OperationsAnswer {
  readonly operations?: readonly RuntimeOperation[]
  /** The kinds of rejoin that the operations offer. */
  readonly rejoin_accepts?: readonly string[]
}

const NOT_FOUND = 404

async function readOrNull(transport: OrvekTransport, path: string, signal: AbortSignal | undefined) {
  try {
    const request = { expectedErrorStatuses: [NOT_FOUND], ...(signal && { signal }) }
    return (await requestAgentJson(transport, path, request)) as OperationsAnswer
  } catch (failure) {
    if (failure instanceof OrvekApiError && failure.status === NOT_FOUND) return null
    throw failure
  }
}

/** Null when the service has no such operation. */
export async function readOperation(
  transport: OrvekTransport,
  id: string,
  { executionId, signal }: { readonly executionId?: string; readonly signal?: AbortSignal } = {},
): Promise<OperationsAnswer | null> {
  const query = queryString({ execution_id: executionId })
  return readOrNull(transport, `/runtime/operations/${encodePathSegment(id)}${query}`, signal)
}

/** The operations of a conversation or a workflow; null when the service has none. */
export async function operationsByLink(
  transport: OrvekTransport,
  kind: string,
  id: string,
  { limit, signal }: { readonly limit?: number; readonly signal?: AbortSignal } = {},
): Promise<OperationsAnswer | null> {
  const link = [kind, id].map(encodePathSegment).join('/')
  return readOrNull(transport, `/runtime/operations/by-link/${link}${queryString({ limit })}`, signal)
}

/** Opens the live stream of a run again. */
export async function rejoinOperation(
  transport: OrvekTransport,
  id: string,
  { accept = [], ...options }: ReadOptions & { readonly accept?: readonly string[] } = {},
): Promise<RunStream> {
  const path = `/runtime/operations/${encodePathSegment(id)}/rejoin`
  return postAndOpenStream(transport, path, { body: accept.length > 0 ? { accept } : {}, ...options })
}

const QUEUED_STATES: readonly unknown[] = ['queued', 'starting']
const QUEUED_CODES: readonly unknown[] = ['queued', 'operation_queued']

/** Whether an answer, or the error of a refused request, says that the operation waits for its turn. */
export function isQueued(answer: unknown): boolean {
  if (answer instanceof OrvekApiError) {
    const { serverDetail } = answer
    return [serverDetail, fieldOf(serverDetail, 'detail'), fieldOf(serverDetail, 'details')].some(isQueued)
  }
  if (!isRecord(answer)) return false
  const { operations, state, status, code, queued } = answer
  if (Array.isArray(operations) && operations.length > 0) return operations.some(isQueued)
  return QUEUED_STATES.includes(state) || status === 'queued' || QUEUED_CODES.includes(code) || isQueued(queued)
}

interface DequeueOptions {
  readonly pollMs?: number
  readonly timeoutMs?: number
  readonly signal?: AbortSignal
}

/** Waits until the operation has begun. It still says "queued" when the time is up. */
export async function waitUntilDequeued(
  transport: OrvekTransport,
  id: string,
  { pollMs = 500, timeoutMs = 15_000, signal }: DequeueOptions = {},
): Promise<{ readonly status: OperationsAnswer | null; readonly queued: boolean }> {
  const deadline = Date.now() + timeoutMs
  for (;;) {
    try {
      const status = await readOperation(transport, id, signal ? { signal } : {})
      if (!isQueued(status)) return { status, queued: false }
    } catch (failure) {
      if (!isQueued(failure)) throw failure
    }
    if (signal?.aborted || Date.now() + pollMs > deadline) return { status: null, queued: true }
    // An abort ends the wait, and the next look at the signal ends the rest.
    await nap(pollMs, signal).catch(() => {})
    if (signal?.aborted) return { status: null, queued: true }
  }
}
