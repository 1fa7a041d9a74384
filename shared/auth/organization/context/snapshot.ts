import type { MemberOrganization } from '../memberships'
import type { Rung } from '../rungs'

/** `unchecked`: the organizations cannot be read now, and a choice made earlier is in use. */
export type OrganizationStatus = 'idle' | 'resolving' | 'none' | 'ready' | 'unchecked' | 'error'

/** Frozen, and new at every change, so that a view can compare two by identity. */
export interface OrganizationSnapshot {
  readonly status: OrganizationStatus
  readonly userId: string | null
  readonly organizationId: string | null
  readonly organization: MemberOrganization | null
  readonly memberships: readonly MemberOrganization[]
  readonly rung: Rung | 'switched' | null
  /** `signed-out`, `no-memberships`, or the message of the failure behind `unchecked` and `error`. */
  readonly error: string | null
  readonly favourites: readonly string[]
  readonly startupOrganizationId: string | null
}

export const IDLE_ORGANIZATION_SNAPSHOT: OrganizationSnapshot = Object.freeze({
  status: 'idle',
  userId: null,
  organizationId: null,
  organization: null,
  memberships: Object.freeze([]),
  rung: null,
  error: null,
  favourites: Object.freeze([]),
  startupOrganizationId: null,
})

export const SIGNED_OUT: OrganizationSnapshot = { ...IDLE_ORGANIZATION_SNAPSHOT, status: 'none', error: 'signed-out' }

export const isSettled = ({ status }: OrganizationSnapshot) => status !== 'idle' && status !== 'resolving'

/** The organization in use, which a snapshot that is loading or has failed only remembers. */
export const organizationInUse = ({ status, organization }: OrganizationSnapshot) =>
  status === 'ready' || status === 'unchecked' ? organization : null

export const workingIn = (organization: MemberOrganization, rung: Rung | 'switched') => ({
  organizationId: organization.id,
  organization,
  rung,
})

/** What of a snapshot holds for this person: nothing of what was read for somebody else. */
export const knownOf = (snapshot: OrganizationSnapshot, userId: string | undefined) =>
  userId === undefined || snapshot.userId === null || snapshot.userId === userId ? snapshot : IDLE_ORGANIZATION_SNAPSHOT
