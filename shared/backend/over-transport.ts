import { type BackendApi, createApi } from './api'
import type { OrganizationSource } from './request-organization'
import type { OrvekTransport } from './transport'

/** Stands in for an address, which the transport replaces by the backend's own. */
const PLACEHOLDER_BASE = 'https://transport.invalid'

/** A client whose every request goes through the transport, which adds the address and the person's identity. */
export function apiOverTransport(transport: OrvekTransport, organizationId: OrganizationSource): BackendApi {
  return createApi({
    resolveBaseUrl: () => PLACEHOLDER_BASE,
    organizationId,
    retryAttempts: 1,
    uploadsThroughFetch: true,
    fetchImpl(url, { method = 'GET', headers, body, signal }) {
      const { pathname, search } = new URL(url)
      return transport.fetch(pathname + search, {
        method: method.toUpperCase(),
        headers: Object.fromEntries(new Headers(headers)),
        ...(body !== undefined && body !== null && { body }),
        ...(signal && { signal }),
      })
    },
  })
}
