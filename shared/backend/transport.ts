// The files of the backend client are imported one by one, because its index imports this file.
import { type CredentialsLike, credentialSource } from './credentials'
import {
  isOrganizationHeader,
  type OrganizationSource,
  organizationOf,
  withOrganizationHeader,
} from './request-organization'
import { type BackendRequest, type HeaderRecord, type SendOptions, sendBackendRequest } from './wire'

export interface TransportRequest extends Pick<BackendRequest, 'body' | 'signal' | 'sendGate' | 'onUploadProgress'> {
  readonly method?: string
  readonly headers?: HeaderRecord
  readonly keepalive?: boolean
}

/** Through this a page reaches the platform's backend services. */
export interface OrvekTransport {
  /** Returns the response whatever its status. It only throws when there is none. */
  fetch(pathAndQuery: string, request?: TransportRequest): Promise<Response>
  organization?(): string | null
}

export interface TransportOptions
  extends Omit<SendOptions, 'credentials'>,
    Pick<BackendRequest, 'connectTimeoutMs' | 'totalTimeoutMs' | 'fetchImpl'> {
  readonly baseUrl: string
  readonly credentials?: CredentialsLike
  /** With this option every request needs an organization: the one its own header names, else this one. */
  readonly organizationId?: OrganizationSource
  /** Settles when the organization is known. */
  readonly awaitOrganization?: () => Promise<unknown>
}

export function createOrvekTransport(options: TransportOptions): Required<OrvekTransport> {
  const { baseUrl, organizationId, connectTimeoutMs, totalTimeoutMs, fetchImpl } = options
  const sendOptions = { ...options, credentials: credentialSource(options.credentials) }

  async function organizationHeader(headers: HeaderRecord): Promise<HeaderRecord | undefined> {
    if (organizationId === undefined) return undefined
    const [, named] = Object.entries(headers).find(([name, value]) => isOrganizationHeader(name) && value.trim()) ?? []
    if (!named) await options.awaitOrganization?.()
    return withOrganizationHeader({}, named ?? organizationOf(organizationId))
  }

  return {
    async fetch(pathAndQuery, { method = 'GET', headers = {}, keepalive, ...rest } = {}) {
      const request: BackendRequest = {
        ...rest,
        // Without the slash, a path such as "@host" would send the person's token to another host.
        url: `${baseUrl.replace(/\/+$/, '')}/${pathAndQuery.replace(/^\//, '')}`,
        method,
        headers,
        overHeaders: await organizationHeader(headers),
        fetchOptions: keepalive ? { keepalive } : undefined,
        connectTimeoutMs,
        totalTimeoutMs,
        fetchImpl,
      }
      return (await sendBackendRequest(request, sendOptions)).response
    },
    organization: () => organizationOf(organizationId),
  }
}
