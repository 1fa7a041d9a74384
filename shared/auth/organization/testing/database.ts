/*
 * Builds organization records for tests and an in-memory database that counts its reads. The
 * operations share one `stored` object and look at it when they are called, so a change by a
 * setter, by `leave` or by the test itself shows in the next read. Memberships are derived from
 * the stored organizations and not kept apart, so the two cannot disagree.
 */
import { vi } from 'vitest'
import type { OrganizationChoicesRow, OrganizationDatabase, OrganizationRow } from '../database'
import type { MemberOrganization } from '../memberships'

/**
 * The ids have the form of a UUID in lower case, since a page ignores an address value that is no
 * UUID and lowers one that is.
 */
export const ACME = 'aaaaaaaa-0000-4000-8000-000000000001'
export const BETA = 'bbbbbbbb-0000-4000-8000-000000000002'
export const CORE = 'cccccccc-0000-4000-8000-000000000003'
/**
 * No stored organization has this id, so it can name one the person does not belong to.
 */
export const FOREIGN = 'ffffffff-0000-4000-8000-000000000004'

/**
 * `more` is spread last and can replace every other field, the slug derived from the name
 * included.
 */
export function organizationRow(id: string, name: string, more: Partial<OrganizationRow> = {}): OrganizationRow {
  const blank = { abbreviation: null, logo_url: null, color: null, created_by: null, settings: null, archived_at: null }
  return { id, name, slug: name.toLowerCase(), ...blank, ...more }
}

export function member(id: string, name: string, more: Partial<MemberOrganization> = {}): MemberOrganization {
  const blank = { abbreviation: null, logoUrl: null, color: null, archivedAt: null, isOwn: false, isTestFixture: false }
  return { id, name, slug: name.toLowerCase(), role: 'member', joinedAt: '', ...blank, ...more }
}

/** A person who joined Core, then Acme, then Beta. Change `stored` to change what later reads return. */
export function fakeOrganizationDatabase() {
  const stored = {
    organizations: [organizationRow(CORE, 'Core'), organizationRow(ACME, 'Acme'), organizationRow(BETA, 'Beta')],
    choices: { last_active_organization_id: null, startup_organization_id: null } as OrganizationChoicesRow,
    favourites: [] as string[],
  }
  // The name serves only its type: it fixes which operation's signature `run` must match, and the
  // callback's parameters are typed from it.
  const operation = <Name extends keyof OrganizationDatabase>(_name: Name, run: OrganizationDatabase[Name]) =>
    vi.fn(run)
  // The join date comes from the position in the list: Core gets `2020`, Acme `2021` and Beta
  // `2022`. Reordering the organizations, or removing an earlier one, therefore changes the dates.
  const database = {
    listMemberships: operation('listMemberships', async () =>
      stored.organizations.map(({ id }, index) => ({
        container_id: id,
        status: 'active',
        role: null,
        created_at: `202${index}`,
      })),
    ),
    listOrganizations: operation('listOrganizations', async (ids) =>
      stored.organizations.filter(({ id }) => ids.includes(id)),
    ),
    readOrganizationChoices: operation('readOrganizationChoices', async () => stored.choices),
    // A plain function and not a mock, so calls to it do not appear in `reads()`.
    readMyOrganizationChoices: async () => ({
      ...stored.choices,
      first_organization_id: stored.organizations[0]?.id ?? null,
    }),
    setLastActiveOrganization: operation('setLastActiveOrganization', async (id) => {
      // A new object replaces the old one, so a row handed out earlier keeps its values.
      stored.choices = { ...stored.choices, last_active_organization_id: id }
    }),
    setStartupOrganization: operation('setStartupOrganization', async (id) => {
      stored.choices = { ...stored.choices, startup_organization_id: id }
    }),
    listFavouriteOrganizations: operation('listFavouriteOrganizations', async () => stored.favourites),
    setOrganizationFavourite: operation('setOrganizationFavourite', async (id, on) => {
      // The id is taken out before it is added, so marking it twice leaves one entry, now at the
      // end: `[a, b]` with `a` switched on becomes `[b, a]`.
      stored.favourites = [...stored.favourites.filter((other) => other !== id), ...(on ? [id] : [])]
    }),
    listActiveOrganizationMemberships: async () =>
      stored.organizations.map(({ id, name, abbreviation }) => ({ organization_id: id, name, abbreviation })),
  } satisfies OrganizationDatabase
  // Both the membership and the organization disappear, while a choice or favourite naming the
  // organization stays stored.
  const leave = (left: string) => {
    stored.organizations = stored.organizations.filter(({ id }) => id !== left)
  }
  /** How often each was read. */
  const reads = () => ({
    memberships: database.listMemberships.mock.calls.length,
    organizations: database.listOrganizations.mock.calls.length,
    choices: database.readOrganizationChoices.mock.calls.length,
  })
  return { database, stored, leave, reads }
}
