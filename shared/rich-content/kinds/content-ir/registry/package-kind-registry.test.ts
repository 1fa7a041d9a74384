/*
 * Tests the registry of kinds from the outside: states, retries, late answers, changes of person,
 * and kinds whose values are records of a table. Reads of schemas and presentations are replaced
 * by mocks, so each test decides what the tables answer and counts how often they are asked. Time
 * is faked throughout, and the tests step it forward to let promises and retries run. Each test
 * gets a new registry and a fresh host that has a session but no source for tables; tests of table
 * kinds register their own.
 */
import { changePagePerson } from '@quendal/auth/testing/clients'
import { heardConsole } from '@quendal/kit/testing/console'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { KindSchema } from '../schema'
import type { KindSchemaAndMeta } from '../tables'
import { PackageKindRegistry, type TableKindSource } from './'

/**
 * Created through vi.hoisted because vi.mock is moved above the imports, and its factory needs
 * these functions by then.
 */
const tables = vi.hoisted(() => ({
  read: vi.fn<(kinds: readonly string[]) => Promise<Map<string, unknown>>>(),
  readPresentations: vi.fn<(kinds: readonly string[]) => Promise<Map<string, unknown>>>(),
}))

// Replaces two of the module's reads and keeps the rest as it is.
vi.mock(import('../reads/grouped-reads'), async (original) => ({
  ...(await original()),
  readKindSchemas: tables.read as unknown as Awaited<ReturnType<typeof original>>['readKindSchemas'],
  readPresentations: tables.readPresentations,
}))

const schemaOf = (kind: string, fields: KindSchema['fields'] = { title: { type: 'string' } }): KindSchema => ({
  kind,
  fields,
})
/**
 * A complete answer of the tables for one kind. A test overrides just the part it is about.
 */
const found = (kind: string, more: Partial<KindSchemaAndMeta> = {}): KindSchemaAndMeta => ({
  schema: schemaOf(kind),
  loadingComponent: 'card',
  emittedJsonSchema: { type: 'object' },
  label: 'A kind',
  presentation: { full_screen: false },
  ...more,
})

let registry: PackageKindRegistry
let heard: ReturnType<typeof heardConsole>
/**
 * Moves the fake clock and lets pending promises settle on the way. With zero it does the latter
 * without letting time pass.
 */
const later = (ms: number) => vi.advanceTimersByTimeAsync(ms)
const reads = () => tables.read.mock.calls.length

beforeEach(() => {
  // Fake timers come first, so that whatever the host and the registry start is already on the
  // fake clock.
  vi.useFakeTimers()
  freshHost()
  heard = heardConsole()
  registerKindHost({
    kindDataClient: () => null,
    sessionReady: { hasSession: () => true, whenSessionReady: () => () => {} },
  })
  // Unless a test says otherwise, the tables know every kind they are asked for.
  tables.read.mockReset().mockImplementation(async (kinds) => new Map(kinds.map((kind) => [kind, found(kind)])))
  registry = new PackageKindRegistry()
  // Vitest runs a function returned from beforeEach as the cleanup after the test.
  return () => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
    vi.restoreAllMocks()
  }
})

test('asking for a kind’s state reads it once, with all that the tables know', async () => {
  const arrived = vi.fn()
  registry.onSchemaArrived(arrived)
  // Asking for the state is enough to start the read, and the second question joins it. The
  // request after loading adds no read either, so the count stays at one.
  expect([registry.schemaState('chart'), registry.schemaState('chart')]).toEqual(['pending', 'pending'])
  expect(await registry.whenSchemaSettled('chart')).toBe('loaded')
  registry.requestSchema('chart')
  await later(0)
  expect({
    reads: reads(),
    label: registry.getKindLabel('chart'),
    loading: registry.getDeclaredLoadingComponent('chart'),
    presentation: registry.getDeclaredPresentation('chart'),
    isKnown: registry.isKnownKind('chart'),
    arrived: arrived.mock.calls.length,
  }).toEqual({
    reads: 1,
    label: 'A kind',
    loading: 'card',
    presentation: { full_screen: false },
    isKnown: true,
    arrived: 1,
  })
})

test('a kind that the tables don’t know isn’t asked for again at once', async () => {
  tables.read.mockResolvedValue(new Map())
  // Each wait adds to those before it. The second read comes 15 seconds after the first miss,
  // since at 14 seconds the miss still holds.
  for (const [wait, expected] of [
    [0, 1],
    [14_000, 1],
    [1000, 2],
  ] as const) {
    await later(wait)
    registry.requestSchema('nowhere')
    await later(0)
    expect([wait, registry.schemaState('nowhere'), reads()]).toEqual([wait, 'absent', expected])
  }
  // The clock goes back an hour, which puts the last miss in the future. The kind must be read
  // again all the same, not blocked until the clock catches up.
  vi.setSystemTime(Date.now() - 3_600_000)
  registry.requestSchema('nowhere')
  await later(0)
  expect(reads()).toBe(3)
})

test('a failed read is tried again after 1, 5 and 15 seconds, and then when the network is back', async () => {
  // Gives the page a window on which the "online" event can be sent and heard.
  vi.stubGlobal('window', new EventTarget())
  tables.read.mockRejectedValue(new Error('offline'))
  registry.requestSchema('chart')
  // The waits add up, so reads happen at 0, 1, 6 and 21 seconds. The ten minutes after that bring
  // no further read, because the delays are used up.
  for (const [wait, expected] of [
    [0, 1],
    [1000, 2],
    [5000, 3],
    [15_000, 4],
    [600_000, 4],
  ] as const) {
    await later(wait)
    // The state stays "failed" between the tries and doesn't fall back to "pending".
    expect([wait, reads(), registry.schemaState('chart')]).toEqual([wait, expected, 'failed'])
  }
  tables.read.mockImplementation(async (kinds) => new Map(kinds.map((kind) => [kind, found(kind)])))
  window.dispatchEvent(new Event('online'))
  await later(0)
  expect(registry.schemaState('chart')).toBe('loaded')
})

test('what takes too long counts as failed until it comes', async () => {
  const response = Promise.withResolvers<Map<string, unknown>>()
  tables.read.mockReturnValue(response.promise)
  registry.requestSchema('chart')
  await later(10_000)
  // The read is still under way at this point. Its late answer is taken in all the same and
  // replaces the failure.
  expect(registry.schemaState('chart')).toBe('failed')
  response.resolve(new Map([['chart', found('chart')]]))
  await later(0)
  expect(registry.schemaState('chart')).toBe('loaded')
})

test('a schema without fields never takes the place of one that came with the page', async () => {
  registry.registerDefinitions([{ kind: 'chart', schema: schemaOf('chart'), legacyBlockType: 'chart' }])
  // The tables answer with a schema that has no fields. The registered one has to survive it, and
  // the refusal is reported as an error.
  tables.read.mockResolvedValue(new Map([['chart', found('chart', { schema: schemaOf('chart', {}) })]]))
  registry.requestSchema('chart')
  await later(0)
  expect(registry.getSchema('chart')).toEqual(schemaOf('chart'))
  expect(heard.error).toEqual([expect.stringContaining('unusable fieldless override for "chart"')])
})

test('without a database kinds are absent, and it is said once', async () => {
  // Drops the host registered in the setup, and with it the access to data.
  freshHost()
  expect(registry.schemaState('chart')).toBe('absent')
  registry.requestSchema('chart')
  registry.requestSchema('quiz')
  await later(0)
  // Three questions about two kinds lead to one warning, and the tables aren't asked at all.
  expect({ reads: reads(), warnings: heard.warn.length }).toEqual({ reads: 0, warnings: 1 })
})

test('a presentation that was read for one person never shows for the next', async () => {
  const response = Promise.withResolvers<Map<string, unknown>>()
  tables.readPresentations.mockReturnValueOnce(response.promise)
  registry.requestSchema('chart')
  await later(0)
  // This read begins for one person and is answered after the change to another, so its result
  // belongs to nobody on the page.
  const read = registry.requestPresentation('chart')
  await changePagePerson('ben')
  response.resolve(new Map([['chart', { title_fallback: 'none' }]]))
  // Waits until the late answer has been dealt with; otherwise the check could pass merely because
  // nothing had arrived yet.
  await read
  // Null also shows that the presentation which came with the schema has gone.
  expect(registry.getDeclaredPresentation('chart')).toBeNull()
})

describe('kinds of tables', () => {
  const KIND = 'table:7ab1e000-0000-4000-8000-000000000001'
  // The table's id is the kind without its prefix "table:", which is six characters long.
  const facet = { organizationId: 'northwind', tableId: KIND.slice(6), refusal: null, name: 'Orders', stamp: '1' }

  test('are read from the host’s source, followed while they are shown, and read again when they change', async () => {
    const leave = vi.fn()
    // Keeps the callbacks that the registry hands to the source, so the test can play the part of
    // the host and announce changes.
    const heardBy: { structure?: (tableId: string | null) => void; records?: (change: unknown) => void } = {}
    const source: TableKindSource = {
      readTableKind: vi.fn(async () => ({ ok: true, schema: schemaOf(KIND), facet, facts: { rows: 3 } }) as const),
      hearTableStructure: (listener) => {
        heardBy.structure = listener
        return () => {}
      },
      joinTableLive: (_organization, _table, _options, callbacks) => {
        heardBy.records = callbacks.records
        return leave
      },
    }
    registerKindHost({ loadTableKindSource: async () => source })
    const onRecords = vi.fn()
    // The hold is taken before the table has been read. Following it live needs the facet, which
    // that read brings.
    const release = registry.holdTableKind(KIND, onRecords)
    registry.requestSchema(KIND)
    await later(0)
    // The kind is loaded by now, so this request must not lead to a second read.
    registry.requestSchema(KIND)
    await later(0)
    heardBy.records?.('changed')
    expect({
      state: registry.schemaState(KIND),
      isKnown: registry.isKnownKind(KIND),
      isDrawn: registry.isRenderableKind(KIND),
      facts: registry.getTableFacts(KIND),
      reads: vi.mocked(source.readTableKind).mock.calls.length,
      told: onRecords.mock.calls,
    }).toEqual({ state: 'loaded', isKnown: false, isDrawn: true, facts: { rows: 3 }, reads: 1, told: [['changed']] })
    // A changed structure leads to a new read without anyone asking for the kind again.
    heardBy.structure?.(facet.tableId)
    await later(0)
    expect(source.readTableKind).toHaveBeenCalledTimes(2)
    release()
    // Releasing twice is allowed and must leave the table just once.
    release()
    expect(leave).toHaveBeenCalledTimes(1)
  })

  // A source that reports no changes, for tests in which the reading alone matters.
  const quietSource = (readTableKind: TableKindSource['readTableKind']): TableKindSource => ({
    readTableKind,
    hearTableStructure: () => () => {},
    joinTableLive: () => () => {},
  })
  const schemaRead = async () => ({ ok: true, schema: schemaOf(KIND), facet, facts: null }) as const

  test('are there after a retry when the code that reads them had failed to load', async () => {
    const load = vi.fn(async () => quietSource(schemaRead))
    // Throws at once instead of answering a rejected promise, and just for the first call. Loading
    // after the retry shows that the failed attempt isn't kept.
    load.mockImplementationOnce(() => {
      throw new Error('offline')
    })
    registerKindHost({ loadTableKindSource: load })
    registry.requestSchema(KIND)
    await later(0)
    expect(registry.schemaState(KIND)).toBe('failed')
    registry.retrySchema(KIND)
    await later(0)
    expect(registry.schemaState(KIND)).toBe('loaded')
  })

  test('are read once more when they change during their first read', async () => {
    const first = Promise.withResolvers<Awaited<ReturnType<typeof schemaRead>>>()
    const readTableKind = vi.fn(schemaRead).mockReturnValueOnce(first.promise)
    let changed = (_tableId: string | null) => {}
    const hearTableStructure: TableKindSource['hearTableStructure'] = (listener) => {
      changed = listener
      return () => {}
    }
    registerKindHost({ loadTableKindSource: async () => ({ ...quietSource(readTableKind), hearTableStructure }) })
    registry.requestSchema(KIND)
    await later(0)
    // The first read is still open, so the change starts no second one beside it. It is made up
    // for once the first has ended, which brings the count to two.
    changed(facet.tableId)
    await later(0)
    expect(readTableKind).toHaveBeenCalledTimes(1)
    first.resolve(await schemaRead())
    await later(0)
    expect(readTableKind).toHaveBeenCalledTimes(2)
  })

  test('take a changed structure in, also from a host that doesn’t stamp it', async () => {
    // Without a stamp, the facets before and after the change are equal, so the new schema has to
    // be taken in on other grounds.
    const unstamped = { ...facet, stamp: null }
    const readTableKind = vi.fn(
      async () => ({ ok: true, schema: schemaOf(KIND), facet: unstamped, facts: null }) as const,
    )
    registerKindHost({ loadTableKindSource: async () => quietSource(readTableKind) })
    registry.requestSchema(KIND)
    await later(0)
    const schema = schemaOf(KIND, { total: { type: 'number' } })
    readTableKind.mockResolvedValue({ ok: true, schema, facet: unstamped, facts: null })
    registry.invalidateTableKind(KIND)
    await later(0)
    expect(registry.getSchema(KIND)).toEqual(schema)
  })

  test('are left when the person changes, and joined anew once the next one has read them', async () => {
    const calls: string[] = []
    const joinTableLive = () => {
      calls.push('join')
      return () => void calls.push('leave')
    }
    registerKindHost({ loadTableKindSource: async () => ({ ...quietSource(schemaRead), joinTableLive }) })
    // Held once for the whole test. The hold outlasts the change of person, so the second join
    // needs no new call.
    registry.holdTableKind(KIND)
    registry.requestSchema(KIND)
    await later(0)
    await changePagePerson('ben')
    // The table is left at the change itself, and not joined again before the next person's read
    // has answered.
    expect(calls).toEqual(['join', 'leave'])
    registry.requestSchema(KIND)
    await later(0)
    expect(calls).toEqual(['join', 'leave', 'join'])
  })

  test('have failed at once where the host can’t read them', async () => {
    // The setup registers no source for tables, so the failure is there in the same turn and the
    // test needn't wait.
    registry.requestSchema(KIND)
    expect(registry.schemaState(KIND)).toBe('failed')
    expect(heard.warn).toEqual([expect.stringContaining('"loadTableKindSource"')])
  })
})
