import { isUuid } from '@quendal/kit/format'
import { CREDENTIAL_HEADERS } from './credentials'

export type OrganizationContextCode =
  'organization_context_required' | 'organization_context_invalid' | 'organization_context_mismatch'

/** A request was not sent, because it named no organization, an unreadable one, or two. */
export class OrganizationContextError extends Error {
  override readonly name = 'OrganizationContextError'
  readonly code: OrganizationContextCode

  constructor(code: OrganizationContextCode, message: string) {
    super(message)
    this.code = code
  }
}

const mismatch = (what: string) =>
  new OrganizationContextError('organization_context_mismatch', `${what} must match the request context organization.`)

export const isOrganizationHeader = (name: string) =>
  name.toLowerCase() === CREDENTIAL_HEADERS.organization.toLowerCase()

/** The organization id that a request must carry, in lower case. */
export function requireOrganizationId(contextOrganization: unknown, override?: unknown): string {
  const given = override ?? contextOrganization
  const id = typeof given === 'string' ? given.trim() : ''
  if (id === '') {
    const message = 'Select an organization before sending this request.'
    throw new OrganizationContextError('organization_context_required', message)
  }
  if (isUuid(id)) return id.toLowerCase()
  throw new OrganizationContextError('organization_context_invalid', 'The selected organization ID is invalid.')
}

export function withOrganizationHeader(
  headers: Readonly<Record<string, string>> | undefined,
  organization: unknown,
): Record<string, string> {
  const id = requireOrganizationId(organization)
  const given = Object.entries(headers ?? {})
  if (given.some(([name, value]) => isOrganizationHeader(name) && value.trim().toLowerCase() !== id)) {
    throw mismatch(CREDENTIAL_HEADERS.organization)
  }
  return {
    ...Object.fromEntries(given.filter(([name]) => !isOrganizationHeader(name))),
    [CREDENTIAL_HEADERS.organization]: id,
  }
}

/** The value that the `organization_id` field of a request's body or query must have. */
export function matchOrganizationField(value: unknown, organization: string | null, where: 'body' | 'query'): unknown {
  const trimmed = typeof value === 'string' ? value.trim() : (value ?? '')
  if (trimmed === '') return organization || undefined
  if (!organization) return value
  if (trimmed === organization) return organization
  throw mismatch(`Request ${where} organization_id`)
}

/** An organization id, or a function that is asked for it at every request. */
export type OrganizationSource = string | null | (() => string | null | undefined)

export function organizationOf(source: OrganizationSource | undefined): string | null {
  return (typeof source === 'function' ? source() : source)?.trim() || null
}
