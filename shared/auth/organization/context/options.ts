import type { AdminSeat } from '../admin-seat'
import type { OrganizationDatabase } from '../database'
import type { HeldOrganization } from '../held'
import type { OrganizationLink, OrganizationLinkMessages, OrganizationLinkOutcome } from '../link'
import type { MemberOrganization } from '../memberships'

export interface CachedOrganizations {
  readonly memberships: readonly MemberOrganization[]
  readonly organizationId: string | null
  readonly favourites: readonly string[]
  readonly startupOrganizationId: string | null
}

/** The last good result of each person, for when the organizations cannot be read. */
export interface OrganizationCache {
  /** Who is here, told without asking anybody. */
  userId(): string | null
  read(userId: string): CachedOrganizations | null | Promise<CachedOrganizations | null>
  write(userId: string, value: CachedOrganizations): void | Promise<void>
}

export interface OrganizationLinkOptions {
  source(): OrganizationLink
  switchWhenALinkAsks?(): boolean
  signedInAs?(): string | null
  readonly messages?: Partial<OrganizationLinkMessages>
  readonly admittedByAShare?: (organizationId: string) => boolean | Promise<boolean>
  onDecision?(outcome: OrganizationLinkOutcome): void
}

export interface OrganizationContextOptions {
  /** The page's backend client, which says who is signed in. */
  readonly client: object
  readonly database: OrganizationDatabase | Promise<OrganizationDatabase>
  readonly held?: HeldOrganization
  /** Told each time the snapshot settles. */
  readonly bootstrapGate?: { markResolved(): void }
  /** After a load, forget a held organization that is no longer one of the person's. */
  readonly clearStaleHeld?: boolean
  /** Read the favourites and the account's choices with every load, and put the favourites first. */
  readonly accountChoices?: boolean
  readonly link?: OrganizationLinkOptions
  /** An organization to take in place of the held one, when it is one of the person's. */
  readonly linked?: () => string | null | undefined
  /** Hold every resolved choice. On by default. */
  readonly holdResolved?: boolean
  /** The organization in use before a load is no longer one of the person's. */
  readonly onLapse?: (lapse: { readonly was: MemberOrganization; readonly now: MemberOrganization }) => void
  /** Hears every switch, also one to the organization in use, which no snapshot would show. */
  readonly onSwitch?: (userId: string, organizationId: string) => void
  readonly cached?: OrganizationCache
  readonly adminSeat?: () => AdminSeat | null | undefined
  /** An unforced `refresh` does nothing while the last good load is younger than this. */
  readonly refreshGapMs?: number
  /** The least time between two loads caused by organization refusals. */
  readonly refusalRecheckGapMs?: number
  /** Start the first load at once. On by default. */
  readonly autoLoad?: boolean
}
