import { type SessionCredentials, sessionCredentials } from '@quendal/auth/custody/credentials'
import type { BackendClient } from '../rest/client'
import type { RequestHeaders } from '../rest/headers'
import { hostOrganizationAtSaveFor, hostOrganizationFor } from './host-binding'

/** One person's connection. It holds no state: organization and session are read afresh at every use. */
export interface Db {
  readonly client: BackendClient
  /** `service` is a server's connection. Nothing here makes one, but every door honours it. */
  readonly role: 'user' | 'service'
  activeOrganization(): string | null
  /** The host's wait while it is still loading its organization. */
  whenActiveOrganization?(): Promise<string | null>
  readonly credentials: SessionCredentials
  /** True only when the host knows that the visitor is signed out. */
  signedOut?(): boolean
  /** Sent with every request. */
  readonly headers?: RequestHeaders
}

export interface DbOptions {
  readonly client: BackendClient
  /** Without it, the organization that the page's host bound for this client. */
  readonly organization?: () => string | null | undefined
  readonly whenOrganization?: () => Promise<string | null>
  readonly signedOut?: () => boolean
  readonly headers?: RequestHeaders
}

export function createDb({ client, organization, whenOrganization, signedOut, headers }: DbOptions): Db {
  const wait = whenOrganization ?? (organization ? undefined : () => hostOrganizationAtSaveFor(client))
  return {
    client,
    role: 'user',
    activeOrganization: () => (organization ? organization() : hostOrganizationFor(client)) ?? null,
    ...(wait && { whenActiveOrganization: wait }),
    credentials: sessionCredentials(client),
    ...(signedOut && { signedOut }),
    ...(headers && { headers }),
  }
}

/** A connection that works in this organization, whichever is active in the page. */
export const dbWithOrganization = (client: BackendClient, organization: () => string | null | undefined): Db =>
  createDb({ client, organization })

export const isKnownSignedOut = (db: Db) => db.role === 'user' && db.signedOut?.() === true
