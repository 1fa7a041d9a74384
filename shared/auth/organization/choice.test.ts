/*
 * Checks the steps that lead from stored rows to a working organization: reading memberships,
 * climbing the rungs of the choice, ordering the list, judging a refused request and reading back
 * a held choice. The database is a fake whose rows a test fills in or whose calls it makes fail.
 * The storage is kept in memory, so no test here needs a page or a server.
 */
import { expect, test, vi } from 'vitest'
import { storageInMemory } from '../testing/storage'
import {
  accountOrganizationChoices,
  chooseWorkingOrganization,
  favoritesFirst,
  heldOrganizationIn,
  isAuthDatabaseError,
  organizationAdmissionOf,
  readOrganizations,
} from '.'
import { ACME, BETA, CORE, FOREIGN, fakeOrganizationDatabase, member, organizationRow } from './testing/database'

test('organizations are read from the earliest active membership, cleaned and put in name order', async () => {
  const { database, stored } = fakeOrganizationDatabase()
  stored.organizations = [
    organizationRow(ACME, '  ', {
      abbreviation: ' ',
      color: ' teal ',
      created_by: 'ada',
      settings: { test_fixture: false },
    }),
    organizationRow(BETA, ' beta ', { slug: 'beta' }),
    organizationRow(CORE, 'Core', { archived_at: '2024' }),
    organizationRow(FOREIGN, 'Invited'),
  ]
  // ACME has two active memberships, and the one from 2021 supplies both role and joining date,
  // although the one from 2022 comes first. The invited membership of FOREIGN does not count at
  // all.
  database.listMemberships.mockResolvedValue([
    { container_id: ACME, status: 'active', role: 'admin', created_at: '2022' },
    { container_id: ACME, status: 'active', role: 'owner', created_at: '2021' },
    { container_id: BETA, status: 'active', role: null, created_at: null },
    { container_id: CORE, status: 'active', role: null, created_at: null },
    { container_id: FOREIGN, status: 'invited', role: null, created_at: '2020' },
  ])
  // A blank name is replaced before sorting, so "beta" comes ahead of "Untitled organization". The
  // name and colour lose their outer spaces, while the blank slug is kept as it was.
  expect(await readOrganizations(database, 'ada')).toEqual([
    member(BETA, 'beta'),
    member(ACME, 'Untitled organization', {
      slug: '  ',
      color: 'teal',
      role: 'owner',
      joinedAt: '2021',
      isOwn: true,
      isTestFixture: true,
    }),
  ])
  expect(await readOrganizations(database, 'ada', { archived: 'archived' })).toMatchObject([{ id: CORE }])
  // ACME, BETA and the archived CORE make three; FOREIGN stays out whatever the archive filter.
  expect(await readOrganizations(database, 'ada', { archived: 'all' })).toHaveLength(3)
})

test('a failed read is reworded, and keeps the code and status of its cause', async () => {
  const { database } = fakeOrganizationDatabase()
  const cause = Object.assign(new Error('down'), { code: 'custody_unavailable', status: 503 })
  database.listOrganizations.mockRejectedValue(cause)
  database.readOrganizationChoices.mockRejectedValue(cause)
  const failures = await Promise.all(
    [readOrganizations(database, 'ada'), accountOrganizationChoices(database, 'ada')].map((read) =>
      read.catch((error) => error),
    ),
  )
  expect(failures.every(isAuthDatabaseError)).toBe(true)
  expect(failures).toMatchObject([
    { message: 'Your organizations could not be read: down', code: cause.code, status: 503, cause },
    { message: "The account's organization read failed: down", code: cause.code, status: 503, cause },
  ])
})

const memberships = [
  member(ACME, 'Acme'),
  member(BETA, 'Beta', { joinedAt: '2021' }),
  member(CORE, 'Core', { joinedAt: '2021' }),
]

// The columns are the held, last active, startup and first ids, then the expected choice, its rung
// and the number of reads. An id outside the memberships is passed over. In the last row even the
// first id is FOREIGN, so the choice falls to BETA: it and CORE both joined in 2021, and BETA
// stands earlier in the list.
test.each([
  [CORE, ACME, ACME, ACME, CORE, 'held', 0],
  [FOREIGN, CORE, ACME, ACME, CORE, 'last-active', 1],
  [null, FOREIGN, CORE, ACME, CORE, 'startup', 1],
  [null, null, FOREIGN, CORE, CORE, 'first', 2],
  [null, FOREIGN, FOREIGN, FOREIGN, BETA, 'first', 2],
])(
  'the rungs are climbed no further than needed (%#)',
  async (held, lastActive, startup, firstId, chosen, rung, reads) => {
    const readAccount = vi.fn(async () => ({ lastActiveOrganizationId: lastActive, startupOrganizationId: startup }))
    const first = vi.fn(async () => ({ id: firstId }))
    const choice = await chooseWorkingOrganization({ memberships, held, readAccount, first })
    expect({ id: choice?.organization.id, rung: choice?.rung }).toEqual({ id: chosen, rung })
    // The account read and the search for the first organization count together: 0 when the held
    // id will do, 1 when the account settles it, 2 when both were needed.
    expect(readAccount.mock.calls.length + first.mock.calls.length).toBe(reads)
  },
)

test('favourites come first, then the person’s own, each in the given order', () => {
  const list = [{ id: 'a' }, { id: 'b', isOwn: true }, { id: 'c' }, { id: 'd' }]
  // The favourites are given as d, c but come out as c, d, because the order within a group is
  // that of the list.
  expect(favoritesFirst(list, ['d', 'c']).map(({ id }) => id)).toEqual(['c', 'd', 'b', 'a'])
})

// A `detail` object is looked at instead of the outer body, even when it is empty, hence the null
// in the third row. "unverifiable" means a retry with status 503 but nothing with 400.
test.each([
  [400, { detail: { organization_admission: 'archived' } }, 'lapsed'],
  [400, { organization_admission: 'denied' }, 'lapsed'],
  [400, { organization_admission: 'denied', detail: {} }, null],
  [400, { organization_admission: 'unverifiable' }, null],
  [503, { organization_admission: 'unverifiable' }, 'retry'],
  [400, null, null],
])('status %i with %j is %s', (status, body, admission) => {
  expect(organizationAdmissionOf(status, body)).toBe(admission)
})

// A choice held for somebody else, an id of the wrong form, JSON that is not an object and text
// that cannot be parsed all count as no choice, and none of them throws.
test.each([
  [JSON.stringify({ userId: 'ada', organizationId: ACME }), ACME],
  [JSON.stringify({ userId: 'bob', organizationId: ACME }), null],
  [JSON.stringify({ userId: 'ada', organizationId: 'acme' }), null],
  ['null', null],
  ['{', null],
])('the stored choice %s is held for ada as %s', (text, held) => {
  const storage = storageInMemory()
  storage.setItem('quendal.auth.active-organization', text)
  expect(heldOrganizationIn(storage).read('ada')).toBe(held)
})
