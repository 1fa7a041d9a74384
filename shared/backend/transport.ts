// The files of the backend client are imported one by one, because its index imports this file.
import { type CredentialsLike, credentialSource } from './credentials'
import {
  isOrganizationHeader,
  type OrganizationSource,
  organizationOf,
  withOrganizationHeader,
} from './request-organization'
import { classifyTransportError, type TransportProblem, typeOfStatus } from './transport-problem'
import {
  type BackendRequest,
  type HeaderRecord,
  type SendOptions,
  sendBackendRequest,
  serverErrorCode,
  serverErrorMessage,
  withoutHeaders,
} from './wire'

export interface TransportRequest
  extends Pick<BackendRequest, 'body' | 'signal' | 'sendGate' | 'onUploadProgress' | 'connectTimeoutMs'> {
  readonly method?: string
  readonly headers?: HeaderRecord
  readonly keepalive?: boolean
  /** The caller can act on these, so they are no problem. */
  readonly expectedErrorStatuses?: readonly number[]
}

/** Through this a page reaches the platform's backend services. */
export interface OrvekTransport {
  /** Returns the response whatever its status. It only throws when there is none. */
  fetch(pathAndQuery: string, request?: TransportRequest): Promise<Response>
  organization?(): string | null
}

interface TransportTarget {
  readonly baseUrl: string
  /** These replace the caller's and the credential's headers. */
  readonly policyHeaders?: HeaderRecord
  /** What the diagnostics call this target. */
  readonly channel?: string
}

interface TransportRequestInfo {
  readonly url: string
  readonly method: string
  readonly path: string
  readonly channel: string
  readonly source: string
}

interface TransportDiagnostics {
  onRequest?(info: TransportRequestInfo): void
  onError?(problem: TransportProblem, info: TransportRequestInfo): void
}

export interface TransportOptions
  extends Omit<SendOptions, 'credentials'>,
    Pick<BackendRequest, 'connectTimeoutMs' | 'totalTimeoutMs' | 'fetchImpl'>,
    Pick<TransportRequest, 'expectedErrorStatuses'> {
  /** Give this or `resolveTarget`. */
  readonly baseUrl?: string
  /** Chooses the server for each request. */
  readonly resolveTarget?: (request: TransportRequest) => TransportTarget | Promise<TransportTarget>
  readonly credentials?: CredentialsLike
  /** With this option every request needs an organization: the one its own header names, else this one. */
  readonly organizationId?: OrganizationSource
  /** Settles when the organization is known. */
  readonly awaitOrganization?: () => Promise<unknown>
  readonly diagnostics?: TransportDiagnostics
  /** Who sends, for the diagnostics. */
  readonly source?: string
}

const withoutOrganization = (headers: HeaderRecord): HeaderRecord =>
  Object.fromEntries(Object.entries(headers).filter(([name]) => !isOrganizationHeader(name)))

/** Without the slash, a path such as "@host" would send the person's token to another host. */
const addressOf = (baseUrl: string, path: string) => `${baseUrl.replace(/\/+$/, '')}/${path.replace(/^\//, '')}`

/** Diagnostics only watch. One that throws must not make a request fail that has been sent. */
function tell(work: () => void): void {
  try {
    work()
  } catch (failure) {
    console.error('backend: the diagnostics of a transport threw', failure)
  }
}

async function problemOf(response: Response): Promise<TransportProblem> {
  const { status } = response
  const serverDetail: unknown = await response
    .clone()
    .json()
    .catch(() => undefined)
  const code = serverErrorCode(serverDetail)
  const message = serverErrorMessage(serverDetail) ?? `HTTP ${status}`
  return { type: typeOfStatus(status), message, status, serverDetail, ...(code !== null && { code }) }
}

export function createOrvekTransport(options: TransportOptions): Required<OrvekTransport> {
  const { baseUrl, resolveTarget, organizationId, diagnostics, source = 'orvekTransport' } = options
  if ((baseUrl === undefined) === (resolveTarget === undefined)) {
    throw new Error('createOrvekTransport: provide exactly one of `baseUrl` or `resolveTarget`.')
  }
  const { connectTimeoutMs, totalTimeoutMs, fetchImpl, expectedErrorStatuses = [] } = options
  const sendOptions = { ...options, credentials: credentialSource(options.credentials) }

  /** The headers that replace all others: those of the target, and the organization. */
  async function overHeadersOf(headers: HeaderRecord, policy: HeaderRecord): Promise<HeaderRecord> {
    const named = Object.entries(headers).find(([name, value]) => isOrganizationHeader(name) && value.trim())
    const over = withoutHeaders(named ? withoutOrganization(policy) : policy, ['content-type'])
    if (organizationId === undefined) return named ? { ...over, [named[0]]: named[1] } : over
    if (!named) await options.awaitOrganization?.()
    return withOrganizationHeader(over, named?.[1] ?? organizationOf(organizationId))
  }

  return {
    async fetch(path, request = {}) {
      const { method = 'GET', headers = {}, keepalive, expectedErrorStatuses: expected = [], ...rest } = request
      const target = resolveTarget ? await resolveTarget(request) : { baseUrl: baseUrl ?? '' }
      const { policyHeaders = {}, channel = 'default' }: TransportTarget = target
      const url = addressOf(target.baseUrl, path)
      const overHeaders = await overHeadersOf(headers, policyHeaders)
      const info = { url, method, path, channel, source }
      tell(() => diagnostics?.onRequest?.(info))

      const { response } = await sendBackendRequest(
        {
          ...rest,
          url,
          method,
          headers: withoutOrganization(headers),
          overHeaders,
          fetchOptions: keepalive ? { keepalive } : undefined,
          connectTimeoutMs: request.connectTimeoutMs ?? connectTimeoutMs,
          totalTimeoutMs,
          fetchImpl,
        },
        sendOptions,
      ).catch((failure: unknown) => {
        tell(() => diagnostics?.onError?.(classifyTransportError(failure), info))
        throw failure
      })
      if (diagnostics?.onError && !response.ok && ![...expectedErrorStatuses, ...expected].includes(response.status)) {
        const problem = await problemOf(response)
        tell(() => diagnostics.onError?.(problem, info))
      }
      return response
    },
    organization: () => organizationOf(organizationId),
  }
}
