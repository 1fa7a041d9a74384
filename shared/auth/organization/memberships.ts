/*
 * Turns the rows of an organization database into the records that the choice and display of
 * organizations work with. A read takes the person's memberships first, keeps one active row per
 * organization, fetches the organizations those rows name and joins the two by organization id.
 * The sorting helpers return new arrays and leave their input as it was. Both database reads wrap
 * whatever is thrown in an AuthDatabaseError.
 */
import { isRecord, textFieldOf, textOf } from '@quendal/kit/unknown-value'
import type { MembershipRow, OrganizationDatabase, OrganizationRow } from './database'
import { AuthDatabaseError } from './errors'

export interface MemberOrganization {
  readonly id: string
  readonly name: string
  readonly slug: string | null
  readonly abbreviation: string | null
  readonly logoUrl: string | null
  /** A colour's name, or `#rrggbb`. */
  readonly color: string | null
  /**
   * `member` when the membership row carries no role.
   */
  readonly role: string
  /** The person created it. */
  readonly isOwn: boolean
  /**
   * True as soon as the settings have the `test_fixture` key, even if its value is false.
   */
  readonly isTestFixture: boolean
  /** An ISO time as it is stored, or the empty text. */
  readonly joinedAt: string
  readonly archivedAt: string | null
}

export interface AccountChoices {
  /** The one the person last switched to, on any computer. */
  readonly lastActiveOrganizationId: string | null
  /** The one the person asked to start in. */
  readonly startupOrganizationId: string | null
}

/**
 * An empty message counts as none, and the failure itself is turned into text instead.
 */
export const messageOfFailure = (failure: unknown) => textFieldOf(failure, 'message') || textOf(failure)

export const inNameOrder = (organizations: readonly MemberOrganization[]) =>
  organizations.toSorted((one, other) => one.name.localeCompare(other.name))

/** Favourites, then the person's own, then the rest; within each group the given order stands. */
export function favoritesFirst<Organization extends { readonly id: string; readonly isOwn?: boolean }>(
  organizations: readonly Organization[],
  favouriteIds: readonly string[],
): Organization[] {
  const favourites = new Set(favouriteIds)
  // A favourite that is also the person's own belongs to group 0. Given A, B (own) and C with C as
  // favourite, the groups are 2, 1 and 0, so the result is C, B, A.
  const groupOf = ({ id, isOwn }: Organization) => (favourites.has(id) ? 0 : isOwn ? 1 : 2)
  return organizations.toSorted((one, other) => groupOf(one) - groupOf(other))
}

/** The earliest active membership of each organization, by the organization's id. */
function activeMemberships(rows: readonly MembershipRow[]): Map<string, MembershipRow> {
  const earliest = new Map<string, MembershipRow>()
  for (const row of rows.filter(({ status }) => status === 'active')) {
    const kept = earliest.get(row.container_id)
    // Dates are compared as text, which follows time only while they share one format. A row
    // without a date compares as the empty text and so comes before a dated one; on a tie the row
    // seen first stays.
    if (!kept || (row.created_at ?? '') < (kept.created_at ?? '')) earliest.set(row.container_id, row)
  }
  return earliest
}

/**
 * Text fields are trimmed before the fallback applies, so a name of blanks becomes `Untitled
 * organization` and a blank colour becomes null.
 */
function memberOrganization(row: OrganizationRow, membership: MembershipRow | undefined, userId: string) {
  return {
    id: row.id,
    name: row.name?.trim() || 'Untitled organization',
    slug: row.slug ?? null,
    abbreviation: row.abbreviation?.trim() || null,
    logoUrl: row.logo_url?.trim() || null,
    color: row.color?.trim() || null,
    role: membership?.role || 'member',
    isOwn: row.created_by === userId,
    isTestFixture: isRecord(row.settings) && Object.hasOwn(row.settings, 'test_fixture'),
    joinedAt: membership?.created_at ?? '',
    archivedAt: row.archived_at ?? null,
  } satisfies MemberOrganization
}

/** The organizations of which the person is an active member, in name order. */
export async function readOrganizations(
  database: Pick<OrganizationDatabase, 'listMemberships' | 'listOrganizations'>,
  userId: string,
  { archived = 'active' }: { readonly archived?: 'active' | 'archived' | 'all' } = {},
): Promise<MemberOrganization[]> {
  try {
    const memberships = activeMemberships(await database.listMemberships('organization'))
    // Without an active membership there are no ids to ask for, so the second read is skipped.
    if (memberships.size === 0) return []
    const rows = await database.listOrganizations([...memberships.keys()])
    // With `active`, a row whose `archived_at` is null gives false === false and stays, while a
    // dated one gives true === false and drops out.
    const wanted = rows.filter((row) => archived === 'all' || Boolean(row.archived_at) === (archived === 'archived'))
    return inNameOrder(wanted.map((row) => memberOrganization(row, memberships.get(row.id), userId)))
  } catch (failure) {
    throw new AuthDatabaseError(`Your organizations could not be read: ${messageOfFailure(failure)}`, failure)
  }
}

export async function accountOrganizationChoices(
  database: Pick<OrganizationDatabase, 'readOrganizationChoices'>,
  userId: string,
): Promise<AccountChoices> {
  try {
    // An account without a stored row is no failure: both choices are then null.
    const row = await database.readOrganizationChoices(userId)
    return {
      lastActiveOrganizationId: row?.last_active_organization_id ?? null,
      startupOrganizationId: row?.startup_organization_id ?? null,
    }
  } catch (failure) {
    throw new AuthDatabaseError(`The account's organization read failed: ${messageOfFailure(failure)}`, failure)
  }
}
