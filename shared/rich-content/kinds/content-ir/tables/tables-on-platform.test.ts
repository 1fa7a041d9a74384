/*
 * Runs the kind reads against a local platform, as a member, as another person and as a visitor.
 * Before each test a new host is registered whose client and viewer belong to one person, and the
 * platform is reset; a test that needs another reader switches in its midst. The reads then go
 * through that host, and the tests check both what comes back and how many requests it took. The
 * platform is shared by all tests here, so expected totals depend on its demo data.
 */
import { dbOnPlatform, personDb } from '@quendal/data/testing/on-platform'
import { heardConsole } from '@quendal/kit/testing/console'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE, type DemoPerson } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import {
  getKindComponentsBySlugs,
  getKindEntriesBySlugsFromTables,
  getKindInputContractBySlug,
  getKindSchemasAndMetaBySlugsFromTables,
  listCanonicalKindSamples,
  listChildKindEdgesFromTables,
  listKindsUsingFromTables,
  listSavedKindSlugs,
  readKindPresentations,
  readKindRenderSets,
  readKindStartingValue,
  resetSchemalessKindReports,
  searchKindSummaries,
} from './'

const platform = await sharedPlatform()
const { ada, ben } = DEMO_PEOPLE
const { harbor } = DEMO_ORGANIZATIONS
/**
 * Counts just the calls to the REST path, so that other traffic, such as a sign-in, can't disturb
 * the expected numbers.
 */
const requests = async () => (await platform.control.requests({ path: '/rest/v1' })).length

async function readAs(person: DemoPerson | null): Promise<void> {
  // The old host has to go before the next one is registered, or a read could still use the former
  // person's client.
  freshHost()
  const { client } = person ? await personDb(platform, person) : dbOnPlatform(platform, () => null)
  registerKindHost({ kindDataClient: () => client, kindViewer: { actorId: () => person?.id ?? null } })
  // The reset comes last, so that the counts of requests in a test begin after the client has been
  // set up.
  await platform.control.reset()
}

beforeEach(() => readAs(ada))
afterEach(() => void vi.restoreAllMocks())

const kindsOf = ({ rows }: Awaited<ReturnType<typeof searchKindSummaries>>) => rows.map(({ kind }) => kind)

describe('search', () => {
  test('everybody finds the platform’s kinds, and members those of their organizations', async () => {
    const found: Record<string, unknown> = {}
    for (const [name, person] of [
      ['ada', ada],
      ['ben', ben],
      ['visitor', null],
    ] as const) {
      // Replaces the reader that was set before the test; without it all three rounds would search
      // as Ada.
      await readAs(person)
      const { total, rows } = await searchKindSummaries({ query: 'ber', count: true })
      // A reader who may not see the berth gets undefined here, which tells a hidden row apart
      // from one with the wrong organization.
      found[name] = { total, berth: rows.find(({ kind }) => kind === 'harbor_berth')?.organizationId }
    }
    expect(found).toEqual({
      ada: { total: 1, berth: harbor.id },
      ben: { total: 0, berth: undefined },
      visitor: { total: 0, berth: undefined },
    })
  })

  test('each word narrows; an id finds its own; signs mean themselves', async () => {
    // Both words must match, in whatever letter case: "quiz LEARN" finds the quiz set, while "quiz
    // chart" below finds nothing.
    const [quiz] = (await searchKindSummaries({ query: 'quiz LEARN' })).rows
    expect(quiz).toMatchObject({ kind: 'quiz_set', family: 'learning', isContractArtifact: false })
    expect(kindsOf(await searchKindSummaries({ query: quiz?.id.toUpperCase() }))).toEqual(['quiz_set'])
    // A percent sign is a wildcard in SQL patterns, and commas, brackets and quotes are part of
    // the REST filter syntax. Each must be searched for as plain text, so none of them may match
    // everything or break the request.
    for (const query of ['quiz chart', '%', 'a,b)', '"']) {
      // The query is compared along with its result so that a failure names the one that went
      // wrong.
      expect([query, kindsOf(await searchKindSummaries({ query }))]).toEqual([query, []])
    }
  })

  test('it comes in pages, by label', async () => {
    const first = await searchKindSummaries({ query: 'plain', limit: 3, count: true })
    // Labels sort as text, so 1, 10 and 100 come before 11. Skipping three rows therefore gives
    // plain_11 and plain_12, and the total is null because no count was asked for.
    const next = await searchKindSummaries({ query: 'plain', from: 3, limit: 2 })
    expect({ total: first.total, first: kindsOf(first), next: kindsOf(next), nextTotal: next.total }).toEqual({
      total: 100,
      first: ['plain_1', 'plain_10', 'plain_100'],
      next: ['plain_11', 'plain_12'],
      nextTotal: null,
    })
  })

  test('families and owners can be left out, however they are written', async () => {
    // The second family has a comma, a bracket and a quote in its name, to prove that such a name
    // is escaped within the list of the filter.
    const filter = {
      excludeFamilies: ['people', 'a,b("'],
      excludeFamilySuffix: 'ures',
      hasSchema: true,
      active: 'on',
    } as const
    // The limit lies above the 105 expected rows; a smaller page would hide kinds that the filter
    // should have left out.
    const kinds = kindsOf(await searchKindSummaries({ filter, limit: 200 }))
    expect(kinds).toHaveLength(100 + 5)
    expect(kinds).not.toEqual(expect.arrayContaining(['chart']))

    // The id of the system's organization isn't known beforehand, so it is taken from a kind which
    // that organization owns.
    const [{ organizationId: systemOrganizationId = '' } = {}] = (await searchKindSummaries({ query: 'contact' })).rows
    const owner = { systemOrganizationId: systemOrganizationId ?? '', meId: ada.id }
    // Leaving out the person means Ada. An empty text is passed on as it is and stands for nobody,
    // which is why "mine" then counts 0 instead of 2.
    const lane = async (name: string, meId: string | undefined = ada.id) =>
      kindsOf(await searchKindSummaries({ owner: { ...owner, meId, lane: name }, limit: 200 })).length
    expect([await lane('public'), await lane('mine'), await lane('mine', ''), await lane('others')]).toEqual([
      108, 2, 0, 0,
    ])
  })
})

describe('definitions', () => {
  test('schemas, presentations and components of many kinds come with one request', async () => {
    heardConsole()
    // The set of kinds already warned about outlives a test, so it is cleared to make this one
    // independent of those before it.
    resetSchemalessKindReports()
    const kinds = ['contact', 'task_list', 'northwind_crate', 'nowhere']
    const sets = await readKindRenderSets({
      schemas: kinds,
      presentations: ['chart'],
      components: new Map([['web', ['contact', 'postal_address']]]),
    })
    // Three sorts of data for different kinds share this single request; a separate read for each
    // sort would make it three.
    expect(await requests()).toBe(1)
    // An unknown kind such as "nowhere" has no entry at all. The keys are sorted since their order
    // in the map isn't what is tested.
    expect([...sets.schemas.keys()].toSorted()).toEqual(['contact', 'northwind_crate', 'task_list'])
    expect(sets.schemas.get('contact')).toMatchObject({
      label: 'Contact',
      loadingComponent: 'card',
      presentation: { menu_rows: ['copy'] },
      schema: { fields: { address: { type: 'object', kind: 'postal_address' } } },
    })
    expect(sets.schemas.get('northwind_crate')?.schema?.fields).toMatchObject({ weight_kg: { type: 'number' } })
    expect(sets.presentations).toEqual(new Map([['chart', { full_screen: true }]]))
    const components = sets.components.get('web')
    expect(components?.get('contact')).toMatchObject([{ kind: 'contact', componentKey: 'contact', isActive: true }])
    // A kind that was asked for but has no components gets an empty list, not a missing entry.
    expect(components?.get('postal_address')).toEqual([])
  })

  test('150 kinds take two requests', async () => {
    // Keys are read by the hundred, so 150 make one read of 100 and one of 50. Only plain_1 to
    // plain_100 exist, hence 100 results.
    const kinds = Array.from({ length: 150 }, (_, index) => `plain_${index + 1}`)
    expect((await getKindSchemasAndMetaBySlugsFromTables(kinds)).size).toBe(100)
    expect(await requests()).toBe(2)
  })

  test('a visitor’s reads ask for nothing that no visitor may see', async () => {
    await readAs(null)
    // The same kind has a presentation when Ada reads it; for a visitor the answer is empty and
    // the read doesn't fail.
    expect(await readKindPresentations(['chart'])).toEqual(new Map())
    const [entry] = await getKindEntriesBySlugsFromTables(['chart', 'harbor_berth'])
    // What a visitor may not see comes back as null, here the family and below it the version,
    // while the rest of the kind stays usable.
    expect(entry).toMatchObject({ slug: 'chart', family: null, isActive: true, isContractArtifact: false })
    expect(await getKindInputContractBySlug('chart')).toMatchObject({ version: null, schema: { kind: 'chart' } })
    expect((await getKindComponentsBySlugs(['chart'], 'web')).get('chart')).toHaveLength(1)
  })

  test('a malformed kind costs only itself, and a failed read says which kinds', async () => {
    const { warn } = heardConsole()
    // An object in place of the field list makes this one kind malformed. It must still be in the
    // result, with null as its schema, and the sound kind read beside it must be unharmed.
    await platform.control.sql(`update content_ir.kind_definition set data = '{}' where kind = 'northwind_crate'`)
    const found = await getKindSchemasAndMetaBySlugsFromTables(['northwind_crate', 'stats'])
    expect([...found].map(([kind, { schema }]) => [kind, schema !== null])).toEqual([
      ['stats', true],
      ['northwind_crate', false],
    ])
    expect(warn.at(-1)).toBe(
      '[content_ir] cold-fetch skipped malformed kind "northwind_crate": kind "northwind_crate": data must be a JSON array.',
    )
    // The fault answers two requests, one for each of the two failing reads below.
    await platform.control.addFault({
      path: '/rest/v1',
      times: 2,
      answer: {
        kind: 'status',
        status: 403,
        body: { code: '42501', message: 'permission denied for table kind_definition' },
      },
    })
    await expect(readKindPresentations(['a', 'b'])).rejects.toMatchObject({
      message: 'Failed to read the presentation of kinds "a", "b": permission denied for table kind_definition',
    })
    // The error keeps the database's code and is marked as refused, so a caller can tell missing
    // rights from other failures.
    await expect(getKindComponentsBySlugs(['a'])).rejects.toMatchObject({ refused: true, code: '42501' })
  })
})

test('samples, starting values, and what is made of what', async () => {
  const [contact] = (await searchKindSummaries({ query: 'contact' })).rows
  const id = contact?.id ?? ''
  expect(await readKindStartingValue(id)).toMatchObject({ __kind: 'contact', name: 'Mara Lindqvist' })
  expect(await listCanonicalKindSamples([id])).toMatchObject([{ slug: 'contact', label: 'Contact' }])
  // Edges are looked up from the parent by its id; the next read goes the other way, from a
  // child's slug to the kinds that use it.
  expect(await listChildKindEdgesFromTables(id)).toMatchObject([{ fieldName: 'address', childKind: 'postal_address' }])
  expect(await listKindsUsingFromTables('checklist_item')).toEqual([{ kind: 'task_list', label: 'Task list' }])
  // A slug asked for twice is answered once, and an unknown one is dropped.
  expect(await listSavedKindSlugs(['chart', 'chart', 'nowhere'])).toEqual(['chart'])
})
