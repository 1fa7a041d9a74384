import type { OrvekTransport, TransportRequest } from '@quendal/backend/transport'
import { OrvekApiError } from '@quendal/backend/wire'
import { mergeHeaders } from '@quendal/backend/wire/headers'
import { withRoom } from './connections'
import type { RunStreamEnvelope } from './envelope'
import { type ReadOptions, readRunStreamEnvelopes } from './reader'

export interface RunStream {
  /** From the response's headers; null when they name none. */
  readonly requestId: string | null
  readonly conversationId: string | null
  readonly events: AsyncGenerator<RunStreamEnvelope, void>
  readonly response: Response
}

export type StreamRequest = Pick<TransportRequest, 'method' | 'body' | 'headers' | 'signal'>
export type JsonRequest = Pick<TransportRequest, 'method' | 'body' | 'signal' | 'keepalive' | 'expectedErrorStatuses'>

/** The text as one segment of a path. */
export function encodePathSegment(text: string): string {
  // Encoding does not help here: an address reads "%2E%2E" as a step up as well, which leads to another operation.
  if (text === '.' || text === '..') throw new TypeError(`"${text}" cannot be part of a path`)
  return encodeURIComponent(text)
}

async function send(transport: OrvekTransport, path: string, given: TransportRequest): Promise<Response> {
  const { method = 'GET', body, headers, ...rest } = given
  const hasBody = method.toUpperCase() !== 'GET' && body !== undefined
  const request = {
    ...rest,
    method,
    headers: mergeHeaders(hasBody ? { 'Content-Type': 'application/json' } : undefined, headers),
    ...(hasBody && { body: JSON.stringify(body) }),
  }
  // An answer that is joined again waits its turn. Else two of them would drive each other out for ever.
  const mayWait = method.toUpperCase() === 'GET' || path.endsWith('/rejoin')
  const response = await (mayWait ? transport.fetch(path, request) : withRoom(() => transport.fetch(path, request)))
  if (response.ok) return response
  // The status tells enough when there is no JSON.
  const serverDetail: unknown = await response.json().catch(() => undefined)
  throw new OrvekApiError({ status: response.status, path, serverDetail })
}

/** A request whose response is about to be read as a stream. */
export async function postForStream(transport: OrvekTransport, path: string, request: StreamRequest = {}) {
  const response = await send(transport, path, { method: 'POST', ...request })
  if (response.body) return response
  const message = 'The streaming response carried no body.'
  const serverDetail = { code: 'missing_response_body' }
  throw new OrvekApiError({ status: response.status, path, serverDetail, message })
}

export function openRunStream(response: Response, options: ReadOptions = {}): RunStream {
  return {
    requestId: response.headers.get('X-Request-ID'),
    conversationId: response.headers.get('X-Conversation-ID'),
    events: readRunStreamEnvelopes(response.body ?? new ReadableStream({ start: (end) => end.close() }), options),
    response,
  }
}

export async function postAndOpenStream(
  transport: OrvekTransport,
  path: string,
  { body, ...options }: ReadOptions & Pick<StreamRequest, 'body'> = {},
): Promise<RunStream> {
  const { signal } = options
  return openRunStream(await postForStream(transport, path, { body, ...(signal && { signal }) }), options)
}

export async function requestAgentJson(
  transport: OrvekTransport,
  path: string,
  request: JsonRequest = {},
): Promise<unknown> {
  return (await send(transport, path, request)).json()
}
