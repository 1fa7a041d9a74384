import { queryString } from '@quendal/backend/address'
import type { OrvekTransport } from '@quendal/backend/transport'
import { OrvekApiError } from '@quendal/backend/wire'
import { encodePathSegment, postAndOpenStream, type ReadOptions, type RunStream, requestAgentJson } from '../streams'
import type { ServerRecord } from '../turn/state'
import { withInputChoices } from './input-choices'
import { isOfService } from './server-words'

/** The body of a turn. The engine builds it. */
export type TurnRequest = ServerRecord

const open = (transport: OrvekTransport, path: string, body: TurnRequest, options: ReadOptions = {}) =>
  postAndOpenStream(transport, path, { body, ...options })

function withOrganization(transport: OrvekTransport, body: TurnRequest): TurnRequest {
  const organization = body.organization_id ? null : transport.organization?.()
  return organization ? { ...body, organization_id: organization } : body
}

export async function startAgentRun(
  transport: OrvekTransport,
  agentId: string,
  body: TurnRequest,
  options?: ReadOptions,
): Promise<RunStream> {
  const sent = { ...withOrganization(transport, body), stream: true }
  return open(transport, `/ai/agents/${encodePathSegment(agentId)}`, sent, options)
}

export async function startMandateRun(
  transport: OrvekTransport,
  mandateKey: string,
  body: TurnRequest,
  options?: ReadOptions,
): Promise<RunStream> {
  const sent = { ...withInputChoices(mandateKey, withOrganization(transport, body)), stream: true }
  return open(transport, `/ai/mandates/${encodePathSegment(mandateKey)}`, sent, options)
}

export async function startManualRun(
  transport: OrvekTransport,
  body: TurnRequest,
  options?: ReadOptions,
): Promise<RunStream> {
  return open(transport, '/ai/manual', { ...withOrganization(transport, body), stream: true }, options)
}

const conversationPath = (id: string) => `/ai/conversations/${encodePathSegment(id)}`

export async function continueConversation(
  transport: OrvekTransport,
  conversationId: string,
  body: TurnRequest,
  options?: ReadOptions,
): Promise<RunStream> {
  return open(transport, conversationPath(conversationId), { ...body, stream: true }, options)
}

/** Goes on with a turn whose tool calls were answered. */
export async function resumeConversation(
  transport: OrvekTransport,
  conversationId: string,
  body: TurnRequest = {},
  options?: ReadOptions,
): Promise<RunStream> {
  return open(transport, `${conversationPath(conversationId)}/resume`, body, options)
}

interface Abortable {
  readonly signal?: AbortSignal
}

const post = (transport: OrvekTransport, path: string, { signal }: Abortable) =>
  requestAgentJson(transport, path, { method: 'POST', ...(signal && { signal }) })

export interface CancelOptions extends Abortable {
  /** "interrupt" makes room for another message. */
  readonly mode?: 'cancel' | 'interrupt'
  /** The last line of the stream that the person has seen. */
  readonly seenSeq?: number
}

export async function cancelRun(
  transport: OrvekTransport,
  requestId: string,
  { mode, seenSeq, signal }: CancelOptions = {},
): Promise<unknown> {
  const query = queryString({ mode: mode === 'interrupt' ? mode : undefined, seen_seq: seenSeq })
  return post(transport, `/ai/cancel/${encodePathSegment(requestId)}${query}`, { ...(signal && { signal }) })
}

/**
 * Keeps the service from ever running a request that it may still get. Once this was answered, in whatever way, the
 * service has the request already, or never will. It throws when there was no answer.
 */
export async function cancelAhead(
  transport: OrvekTransport,
  requestId: string,
  options: Abortable = {},
): Promise<void> {
  try {
    await cancelRun(transport, requestId, options)
  } catch (failure) {
    // A service that doesn't know the request may also say so.
    if (!(failure instanceof OrvekApiError && isOfService(failure))) throw failure
  }
}

export async function retryRunNow(
  transport: OrvekTransport,
  requestId: string,
  options: Abortable = {},
): Promise<unknown> {
  return post(transport, `/ai/retry-now/${encodePathSegment(requestId)}`, options)
}

/** Takes a turn back out of its conversation. */
export async function withdrawTurn(
  transport: OrvekTransport,
  conversationId: string,
  requestId: string,
  options: Abortable = {},
): Promise<unknown> {
  const [conversation, turn] = [conversationId, requestId].map(encodePathSegment)
  return post(transport, `/cx/conversations/${conversation}/turns/${turn}/withdraw`, options)
}
