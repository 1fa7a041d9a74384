import { CREDENTIAL_HEADERS } from '@quendal/backend/credentials'
import { requireOrganizationId } from '@quendal/backend/request-organization'
import type { OrvekTransport } from '@quendal/backend/transport'

/** A transport whose every request names this organization. Without an organization it is the same transport. */
export function transportForOrganization(
  transport: OrvekTransport,
  organizationId: string | null | undefined,
): OrvekTransport {
  if (!organizationId) return transport
  return {
    fetch: (path, request = {}) =>
      transport.fetch(path, {
        ...request,
        headers: { ...request.headers, [CREDENTIAL_HEADERS.organization]: organizationId },
      }),
  }
}

/** The same for an organization that has to be one, and which the transport then also tells. */
export function organizationBoundTransport(
  transport: OrvekTransport,
  organizationId: unknown,
): Required<OrvekTransport> {
  const id = requireOrganizationId(organizationId)
  return { ...transportForOrganization(transport, id), organization: () => id }
}
