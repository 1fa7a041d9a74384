/*
 * Sends one described backend operation at a time for a client made by `createApi`. `send` settles
 * the organization first, because it may have to be written into the query and the body before the
 * address is built. It then hands a single request to the wire, through the drain wait if the call
 * asks for that, and turns a response that is not ok into an error. `call` is `send` followed by
 * decoding. The calls of one client share its credential source and its settings.
 */
import { ownValue } from '@quendal/kit/own-value'
import { fillPath, queryString } from './address'
import { type ClientOrganization, organizationOfCall, withOrganizationFields } from './call-organization'
import { CREDENTIAL_HEADERS, credentialSource } from './credentials'
import { waitThroughDrain } from './drain'
import { type ApiArguments, type ApiCallOptions, acceptHeaderOf, type BackendOperation } from './operation'
import { organizationOf } from './request-organization'
import { apiErrorOf, decodeResponse } from './responses'
import {
  type BackendRequest,
  type BackendResponse,
  CLIENT_CAPTURE_HEADERS,
  type HeaderRecord,
  mergeHeaders,
  sendBackendRequest,
  withoutHeaders,
} from './wire'

export interface ApiRequestInfo {
  readonly operation: string
  readonly method: string
  readonly url: string
  readonly requestId: string
  readonly deployment: string
}

export interface ApiOptions
  extends ClientOrganization,
    Pick<BackendRequest, 'fetchImpl' | 'uploadsThroughFetch' | 'connectTimeoutMs' | 'totalTimeoutMs'> {
  /**
   * Asked first for the base address. `baseUrls` is looked up when this is missing or returns null
   * or undefined.
   */
  readonly resolveBaseUrl?: (deployment: string, operation: BackendOperation) => string
  readonly baseUrls?: Readonly<Record<string, string>>
  readonly requestId?: () => string
  /** How often a GET or HEAD is tried while the network fails. */
  readonly retryAttempts?: number
  readonly headers?: BackendRequest['headers']
  /**
   * Told once for each `send`, before the first attempt and not again for repeats. An exception
   * thrown here rejects the call before anything is sent.
   */
  readonly onRequest?: (info: ApiRequestInfo) => void
  readonly refreshCredentials?: () => Promise<boolean>
}

/**
 * Gives the id back with the response, since the caller may have left the choice of it to the
 * client.
 */
export interface SentCall extends BackendResponse {
  readonly requestId: string
}

export interface BackendApi {
  url(operation: BackendOperation, given?: ApiArguments): string
  /** Returns the response with its body unread. A response that is not ok is thrown as an `OrvekApiError`. */
  send(operation: BackendOperation, given?: ApiArguments, options?: ApiCallOptions): Promise<SentCall>
  accessToken(): Promise<string | null>
  organization(): string | null
  /** Returns the decoded body: JSON, bytes, text, or nothing. */
  call(operation: BackendOperation, given?: ApiArguments, options?: ApiCallOptions): Promise<unknown>
}

/**
 * The fallback joins the time and a random part, both in base 36. A random 0.5 reads "0.i", so its
 * part is "i", padded to "i0000000"; without the padding the length would vary.
 */
export function newRequestId(): string {
  // Only a page of a secure origin is offered `randomUUID`.
  return (
    crypto.randomUUID?.() ?? `req-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10).padEnd(8, '0')}`
  )
}

export function createApi(client: ApiOptions): BackendApi {
  const { fetchImpl, uploadsThroughFetch, retryAttempts = 3, readyTimeoutMs, refreshCredentials } = client
  const credentials = credentialSource(client.credentials)

  function url(operation: BackendOperation, { path, query }: ApiArguments = {}): string {
    // An empty string counts as an answer here, because `??` passes over null and undefined alone.
    const base = client.resolveBaseUrl?.(operation.d, operation) ?? ownValue(client.baseUrls ?? {}, operation.d)
    if (base === undefined) throw new Error(`No address is known for the deployment "${operation.d}".`)
    // A base that ends in "/v1//" contributes "/v1", so a path with a leading slash does not get a
    // doubled one.
    return `${base.replace(/\/+$/, '')}${fillPath(operation.p, path)}${queryString(query)}`
  }

  async function headersOf(
    operation: BackendOperation,
    call: HeaderRecord | undefined,
    requestId: string,
    organization: string | null,
  ) {
    // A function is asked when the headers are built, not when the client is created, so its
    // values may change between requests.
    const own = typeof client.headers === 'function' ? await client.headers() : client.headers
    const merged = mergeHeaders({ Accept: acceptHeaderOf(operation) }, own, call, {
      [CREDENTIAL_HEADERS.requestId]: requestId,
    })
    // The organization is added after the capture headers are taken out, so that removal cannot
    // touch it.
    return mergeHeaders(
      withoutHeaders(merged, CLIENT_CAPTURE_HEADERS),
      organization ? { [CREDENTIAL_HEADERS.organization]: organization } : undefined,
    )
  }

  async function send(operation: BackendOperation, given: ApiArguments = {}, options: ApiCallOptions = {}) {
    const { signal, onUploadProgress, drain, totalTimeoutMs = client.totalTimeoutMs } = options
    // `||` makes an empty id count as none. The chosen id goes into the header, to `onRequest` and
    // into the result, and it stays the same when a drain repeats the request.
    const requestId = options.requestId || (client.requestId ?? newRequestId)()
    // This may wait for the organization or throw, in which case `onRequest` hears nothing and no
    // request goes out.
    const organization = await organizationOfCall(operation, options.organizationId, client)
    const sent = withOrganizationFields(operation, given, organization)
    const request: BackendRequest = {
      url: url(operation, sent),
      method: operation.m,
      // Passed as a function, so the client's own headers are not read until the wire asks for
      // them.
      headers: () => headersOf(operation, options.headers, requestId, organization),
      body: sent.body,
      stream: operation.s !== undefined,
      connectTimeoutMs: options.connectTimeoutMs ?? client.connectTimeoutMs,
      fetchOptions: { ...options.fetchOptions, ...(options.keepalive && { keepalive: true }) },
      totalTimeoutMs,
      retryAttempts,
      signal,
      onUploadProgress,
      fetchImpl,
      uploadsThroughFetch,
    }
    client.onRequest?.({
      operation: operation.n,
      method: operation.m,
      url: request.url,
      requestId,
      deployment: operation.d,
    })

    const sendOnce = () => sendBackendRequest(request, { credentials, readyTimeoutMs, refreshCredentials })
    // `signal` comes after the spread, so the call's own signal is the one that ends the wait.
    const received = await (drain ? waitThroughDrain(sendOnce, { ...drain, signal }) : sendOnce())
    // The error names the filled path without base or query, taken from the same stamped arguments
    // as the address.
    if (!received.response.ok) throw await apiErrorOf(received.response, fillPath(operation.p, sent.path))
    return { ...received, requestId }
  }

  return {
    url,
    send,
    async accessToken() {
      // Reads the credential as it is now, without waiting for `ready`. Guest, scoped, service and
      // API key credentials give null.
      const credential = await credentials.get()
      return credential?.kind === 'user' ? credential.accessToken : null
    },
    organization: () => organizationOf(client.organizationId),
    call: async (operation, given, options) =>
      decodeResponse((await send(operation, given, options)).response, operation.m),
  }
}
