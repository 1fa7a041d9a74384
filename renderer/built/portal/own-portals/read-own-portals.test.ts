/*
 * Tests readOwnPortals against a scripted database, without a network. The platform helper answers
 * each request by the last part of its path, from defaults that a test can replace by function
 * name. The tests check which portals are picked, how failures stay apart, and which tables count
 * as appointments.
 */
import { consoleLines } from '@quendal/data/testing/console'
import { refusal, type SentRequest, scriptedDb } from '@quendal/data/testing/scripted-db'
import { expect, test } from 'vitest'
import { readOwnPortals } from './read-own-portals'

const table = (table_id: string, visible_fields: readonly string[]) => ({ table_id, name: table_id, visible_fields })

const portal = (portal_id: string, given: object = {}) => ({
  portal_id,
  slug: portal_id,
  organization_id: 'harbor',
  title: 'Harbor Portal',
  client: 'Ada',
  client_record_id: 'ada',
  ...given,
})

const VISITS = table('visits', ['start', 'service', 'status'])
const REPAIRS = table('repairs', ['what'])
const BROKEN = table('broken', ['what'])

/**
 * Keyed by table id. A table without an entry, such as repairs, gets the single field what.
 */
const FIELDS: Record<string, object[]> = {
  visits: [
    { key: 'start', label: 'Starts', type: 'timestamptz' },
    { key: 'service', label: 'Service' },
    { key: 'status', label: 'Status' },
  ],
}

/** A database that answers by the function's name. */
function platform(
  portals: readonly object[],
  answers: Record<string, (asked: Record<string, string>) => unknown> = {},
) {
  // The answers of a test are spread last, so they replace a default of the same name.
  const known: typeof answers = {
    portal_me: () => ({ signed_in: true, user_id: 'u', portals }),
    applicable_fields: ({ p_table_id = '' }) => (FIELDS[p_table_id] ?? [{ key: 'what' }]).map((data) => ({ data })),
    read_records: ({ p_table_id }) => [{ id: `${p_table_id}-1`, document: { what: 'Pump' } }],
    ...answers,
  }
  return scriptedDb(({ path, query, body }: SentRequest) => {
    const name = path.split('/').at(-1) ?? ''
    // Arguments may arrive in the body or in the query string; both end up as one record.
    const asked = body ?? Object.fromEntries(new URLSearchParams(query))
    // A function that nobody scripted answers with an empty list instead of failing.
    return known[name]?.(asked as Record<string, string>) ?? []
  })
}

test('their portals of the company are read, each once, but for the one that the page shows by itself', async () => {
  const { db, sent } = platform([
    portal('one'),
    portal('one'),
    portal('placed'),
    portal('other', { organization_id: 'northwind' }),
    portal('two'),
  ])
  const reads = await readOwnPortals(db, 'harbor', null, { placedPortalId: 'placed' })
  // Of the five rows, the second one is a duplicate, placed is excluded by the option and other
  // belongs to northwind, which leaves one and two.
  expect(reads.map(({ membership }) => membership.slug)).toEqual(['one', 'two'])
  expect(sent.filter(({ path }) => path.endsWith('/portal_me'))).toHaveLength(1)
  // Null means that the portal does not offer the part, which differs from the word failed.
  expect(reads[0]).toMatchObject({ details: null, documents: null, owed: null })
})

test('each part that fails costs only itself', async () => {
  const errors = consoleLines('error')
  const given = {
    tables: [REPAIRS, BROKEN],
    documents: true,
    pay: true,
    client_row: table('clients', ['what']),
    items: [{ kind: 'kind', table_id: 'repairs' }],
  }
  const { db } = platform([portal('one', given)], {
    read_records: ({ p_table_id }) =>
      p_table_id === 'broken' ? refusal(403, '42501', 'No rows for you') : [{ id: 'r', document: { what: 'Pump' } }],
    // This refusal becomes an answer with a sentence to show, so it is not logged. That is why
    // four refusals leave three console lines.
    read_record: () => refusal(403, '42501', 'Your record is closed'),
    portal_owed: () => refusal(500, 'XX000', 'No bills today'),
    table_kind_facts: () => refusal(500, 'XX000', 'No kinds today'),
  })
  const [read] = await readOwnPortals(db, 'harbor', null)
  // In failed, broken comes from the table reads and repairs from the kind rows, although the
  // plain rows of repairs were read.
  expect(read).toMatchObject({
    tables: [
      { tableId: 'repairs', data: { records: [{ id: 'r' }] } },
      { tableId: 'broken', data: null },
    ],
    details: { kind: 'refused', sentence: 'Your record is closed' },
    documents: [],
    owed: 'failed',
    failed: ['broken', 'repairs'],
  })
  // The parts are read at the same time, so the lines are sorted before they are compared.
  expect(errors.map(([line]) => line).sort()).toEqual([
    '[company page] her bills could not be read:',
    '[company page] her rows of repairs as their kind could not be read:',
    '[company page] her table broken could not be read:',
  ])
})

test.for([
  [true, ['visits']],
  [false, []],
])(
  'tables of appointments are left out of the lists where the portal shows appointments: %s',
  async ([appointments, listed]) => {
    // Only visits has a timestamptz field; repairs has just what, and so it stays an ordinary list
    // in both cases.
    const { db } = platform([portal('one', { appointments, tables: [VISITS, REPAIRS] })])
    const [read] = await readOwnPortals(db, 'harbor', 'America/Los_Angeles')
    expect(read?.listed).toEqual(listed)
  },
)
