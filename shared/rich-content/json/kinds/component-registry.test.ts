/*
 * Tests the component registry against a replaced table read and a replaced overlay, with fake
 * timers and a session that the tests switch by hand. Each test gets a new host and a new
 * registry, asks for a kind, and then looks at what resolves, what counts as settled and how often
 * the tables were read.
 */
import { changePagePerson } from '@quendal/auth/testing/clients'
import type { KindComponentRow } from '@quendal/content-ir/tables'
import { heardConsole } from '@quendal/kit/testing/console'
import { beforeEach, expect, test, vi } from 'vitest'
import { registerKindHost } from '../../host'
import { freshHost } from '../../testing/fresh-host'
import { ComponentRegistry, MISS_REREAD_BOUND_MS } from './component-registry'

/**
 * `vi.mock` is moved above the imports, so the functions that its factories use must be made by
 * `vi.hoisted` to exist by then.
 */
const tables = vi.hoisted(() => ({
  read: vi.fn<(kinds: readonly string[], platform: string) => Promise<Map<string, readonly KindComponentRow[]>>>(),
  syncOverlay: vi.fn<() => Promise<void>>(),
}))
vi.mock(import('@quendal/content-ir/reads/grouped-reads'), async (original) => ({
  ...(await original()),
  readKindComponents: tables.read,
}))
vi.mock(import('@quendal/content-ir/overlay'), async (original) => ({
  ...(await original()),
  // The overlay is only its `sync` here, so the recorded arguments tell a forced look from a plain
  // one.
  createKindComponentOverlay: () => ({ sync: tables.syncOverlay }),
}))

// The registry loads it at its first use, which takes longer than any test waits.
await import('@quendal/content-ir/overlay')

const TABLE = 'table:123e4567-e89b-12d3-a456-42661417400f'

const row = (kind: string, more: Partial<KindComponentRow> = {}): KindComponentRow => ({
  kind,
  platform: 'web',
  role: 'output',
  componentKey: 'card',
  source: 'db',
  config: {},
  isActive: true,
  componentSource: null,
  propsTransform: null,
  pinnedKindVersion: null,
  updatedAt: null,
  createdBy: null,
  ...more,
})
/**
 * Answers with all the given rows whatever kinds are asked for, grouped by kind as the real read
 * returns them.
 */
const answer = (...rows: KindComponentRow[]) =>
  tables.read.mockImplementation(async () => new Map([...Map.groupBy(rows, ({ kind }) => kind)]))

let heard: ReturnType<typeof heardConsole>
let signIn: (() => void)[]
let isSignedIn: boolean
let registry: ComponentRegistry
const viewOf = (kind: string) => registry.resolve(kind, 'web', 'output')?.componentKey

beforeEach(() => {
  vi.useFakeTimers()
  freshHost()
  heard = heardConsole()
  isSignedIn = true
  signIn = []
  // Keeps the callbacks instead of calling them; a test plays the arrival of a session by taking
  // one out and running it.
  const whenSessionReady = (callback: () => void) => {
    signIn.push(callback)
    return () => {}
  }
  registerKindHost({
    // Null will do for a client, since both the read and the overlay's sync are replaced.
    kindDataClient: () => null,
    sessionReady: { hasSession: () => isSignedIn, whenSessionReady },
  })
  tables.read.mockReset()
  tables.syncOverlay.mockReset().mockResolvedValue()
  registry = new ComponentRegistry()
  // Vitest runs the returned function after each test.
  return () => {
    vi.useRealTimers()
    vi.restoreAllMocks()
  }
})

test('all tables share one component, and a role of unknown meaning is told and left out', async () => {
  answer(row('platform_record'), row('platform_record', { role: 'preview', componentKey: 'small' }))
  await registry.ensureComponent(TABLE, 'web')
  // The table's own slug never reaches the read: it is asked for, and found again, under the
  // shared kind.
  expect([viewOf(TABLE), tables.read.mock.calls]).toEqual(['card', [[['platform_record'], 'web']]])
  expect(heard.error[0]).toContain('role "preview" is not routable')
})

test('a kind without a view is looked for once among the views of the person’s own', async () => {
  answer(row('recipe', { role: 'input' }))
  // A sync that never ends leaves the time bound as the only way out.
  tables.syncOverlay.mockImplementation(() => new Promise(() => {}))
  let isEnsured = false
  void registry.ensureComponent('recipe', 'web').then(() => {
    isEnsured = true
  })
  // One millisecond short of the bound the caller still waits and the kind isn't settled; the next
  // one ends both.
  await vi.advanceTimersByTimeAsync(MISS_REREAD_BOUND_MS - 1)
  expect([isEnsured, registry.hasSettledFor('recipe', 'web')]).toEqual([false, false])
  await vi.advanceTimersByTimeAsync(1)
  expect([isEnsured, registry.hasSettledFor('recipe', 'web')]).toEqual([true, true])
  await registry.refreshKind('recipe', 'web', 0)
  // The plain sync of each demand is left out. The second read misses again but must not start
  // another forced look, so one stays the total.
  const forced = () => tables.syncOverlay.mock.calls.filter(([force]: unknown[]) => force)
  await expect.poll(() => forced()).toHaveLength(1)
})

test('a refused read waits for a session, three times at most', async () => {
  isSignedIn = false
  tables.read.mockRejectedValue(Object.assign(new Error('permission denied'), { refused: true }))
  await registry.ensureComponent('recipe', 'web')
  expect([registry.wasRefused('recipe'), registry.hasSettledFor('recipe', 'web')]).toEqual([true, false])
  // Five rounds, but only three callbacks are ever registered, which is why `shift` may find
  // nothing.
  for (let tries = 0; tries < 5; tries++) {
    signIn.shift()?.()
    await vi.advanceTimersByTimeAsync(0)
  }
  // The first read and three repeats.
  expect(tables.read).toHaveBeenCalledTimes(4)
  answer(row('recipe'))
  await registry.refreshKind('recipe', 'web', 0)
  expect([registry.wasRefused('recipe'), viewOf('recipe')]).toEqual([false, 'card'])
})

test('the next person is told nothing of what the last one’s organization has', async () => {
  answer(row('recipe'))
  await registry.ensureComponent('recipe', 'web')
  expect(viewOf('recipe')).toBe('card')
  await changePagePerson('ben')
  expect([viewOf('recipe'), registry.hasSettledFor('recipe', 'web')]).toEqual([undefined, false])

  // The read is held open across the change of person, so its refusal comes when the person who
  // asked is gone. It must neither mark the kind as refused nor be repeated.
  const refusal = Promise.withResolvers<never>()
  tables.read.mockReturnValue(refusal.promise)
  const asked = registry.ensureComponent('note', 'web')
  await vi.advanceTimersByTimeAsync(0)
  await changePagePerson('ada')
  refusal.reject(Object.assign(new Error('permission denied'), { refused: true }))
  await asked
  expect([tables.read.mock.calls.length, registry.wasRefused('note')]).toEqual([2, false])
})

test('without the tables only what came with the page is known, and that is said once', async () => {
  // Takes away the client that `beforeEach` registered.
  freshHost()
  await registry.ensureComponent('recipe', 'web')
  await registry.ensureComponent('note', 'web')
  expect([registry.hasSettledFor('recipe', 'web'), tables.read.mock.calls.length]).toEqual([true, 0])
  expect(heard.warn.filter((line) => String(line).includes('compiled floor only'))).toHaveLength(1)
})
