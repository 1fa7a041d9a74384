/*
 * Turns the ways an organization lookup can fail into errors that carry both a sentence and a
 * field to branch on. The first two classes keep the reason or the organization id beside the
 * message, so a caller need not parse the text. The database error copies what it can from its
 * cause, and a name check recognises it.
 */
import { fieldOf } from '@quendal/kit/unknown-value'

export type NoOrganizationReason = 'signed-out' | 'no-memberships' | 'unreadable'

function whyNoOrganization(reason: NoOrganizationReason, detail: string | null | undefined): string {
  switch (reason) {
    case 'signed-out':
      return 'nobody is signed in'
    case 'no-memberships':
      return 'this account is not an active member of any organization'
    case 'unreadable':
      // Only this reason uses the detail: with "timeout" the full message reads "No organization:
      // your organizations could not be checked (timeout)."
      return `your organizations could not be checked${detail ? ` (${detail})` : ''}`
  }
}

export class NoActiveOrganizationError extends Error {
  override readonly name = 'NoActiveOrganizationError'
  readonly reason: NoOrganizationReason

  constructor(reason: NoOrganizationReason, detail?: string | null) {
    super(`No organization: ${whyNoOrganization(reason, detail)}.`)
    this.reason = reason
  }
}

export class NotAMemberError extends Error {
  override readonly name = 'NotAMemberError'
  readonly organizationId: string

  constructor(organizationId: string) {
    super(`You are not an active member of organization ${organizationId}.`)
    this.organizationId = organizationId
  }
}

/** A failed database read of this package. It keeps its cause's `code` and `status`: readers decide by them. */
export class AuthDatabaseError extends Error {
  override readonly name = 'AuthDatabaseError'
  /**
   * With `declare` no field is created here, so `code` and `status` are absent, not undefined,
   * unless the constructor finds one of the right type.
   */
  declare readonly code?: string
  declare readonly status?: number

  constructor(message: string, cause?: unknown) {
    super(message, { cause })
    const code = fieldOf(cause, 'code')
    const status = fieldOf(cause, 'status')
    if (typeof code === 'string') this.code = code
    if (typeof status === 'number') this.status = status
  }
}

/** Compares names, so that an error made by another copy of this module counts too. */
export function isAuthDatabaseError(error: unknown): error is AuthDatabaseError {
  return error instanceof Error && error.name === 'AuthDatabaseError'
}
