/*
 * Runs block states against an in-memory store and checks what is written, when, and what the
 * block then shows. Requests end in `Store.answer`, which the tests steer by holding answers back,
 * failing them, or storing a write and losing its answer. Before each test the module is loaded
 * anew with its own host, page and store, and then fake timers take over, so delays and retries
 * pass only as the tests advance them. Two tables at the end call the hash and the patch directly.
 */
import { type SentRequest, scriptedDb } from '@quendal/data/testing/scripted-db'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { BlockState as BlockStateClass } from './block-state'
import { blockStateHash } from './block-state-hash'
import { patchOf } from './patch'

const MESSAGE = '5f0c5a52-7d1b-4c1e-9d54-0d6a3c1f2b11'

/** The store of a pretend database, which may be offline or hold its answers back. */
class Store {
  readonly rows = new Map<string, unknown>()
  readonly writes: Record<string, unknown>[] = []
  isOffline = false
  losesAnswers = false
  /** Awaited before each request is answered. */
  gate: Promise<void> | undefined

  readonly answer = async ({ path, body, signal }: SentRequest) => {
    // Copied before the gate, so a read that is held back answers with the rows of the moment it
    // was asked, even if they change meanwhile.
    const rows = [...this.rows].map(([block_key, state]) => ({ block_key, state }))
    await this.gate
    // A request given up while it waited at the gate must not write once the gate opens.
    signal?.throwIfAborted()
    if (this.isOffline) throw new TypeError('Load failed')
    if (path.endsWith('block_state_list')) return rows
    const args = body as { p_block_key: string; p_patch: object }
    this.writes.push(args.p_patch as Record<string, unknown>)
    // Merges one level deep and keeps null as a value: `{ a: true }` patched with `{ a: null }` is
    // stored as `{ a: null }`, not as `{}`.
    this.rows.set(args.p_block_key, { ...(this.rows.get(args.p_block_key) ?? {}), ...args.p_patch })
    if (this.losesAnswers) throw new TypeError('Load failed')
    return { ok: true }
  }
}

let store: Store
let BlockState: typeof BlockStateClass
let person: string

beforeEach(async () => {
  // The page watcher and the last named person live in module variables. Without the reset, a
  // watcher left by one test would stay on that test's window, and the next window would get no
  // listeners.
  vi.resetModules()
  freshHost()
  // The set of writers hangs on `globalThis`, which a module reset doesn't clear, so unsaved
  // blocks of an earlier test would still be flushed.
  Reflect.deleteProperty(globalThis, Symbol.for('quendal.rich-content.pending-block-writes'))
  const page = Object.assign(new EventTarget(), {
    document: Object.assign(new EventTarget(), { visibilityState: 'visible', documentElement: { dataset: {} } }),
    location: { href: 'https://page.test/' },
  })
  vi.stubGlobal('window', page)
  vi.stubGlobal('document', page.document)
  store = new Store()
  person = 'ada'
  const { client } = scriptedDb(store.answer)
  registerKindHost({ kindDataClient: () => client, kindViewer: { actorId: () => person } })
  BlockState = (await import('./block-state')).BlockState
  // The doors load with the first call, which fake timers would hold up.
  await blockAt('warm-up').read(READ)
  vi.useFakeTimers()
  // Vitest runs the returned function after the test.
  return () => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
  }
})

const READ = { fallbackKeys: [], initial: {} }
/**
 * `drop` is one spy for all tests and isn't reset here, so assertions on it name a block instead
 * of counting calls.
 */
const home = { keep() {}, drop: vi.fn() }
/**
 * The block belongs to whoever `person` names at the time of the call; changing `person` later
 * makes it another person's block.
 */
const blockAt = (blockKey = 'list', messageId: string | undefined = MESSAGE) =>
  new BlockState({ person, messageId, blockKey }, home)
const stateOf = ({ snapshot }: BlockStateClass) => snapshot.own?.state
/**
 * Also lets promises settle between timers, so `later(0)` is enough to carry a request through the
 * store.
 */
const later = (ms: number) => vi.advanceTimersByTimeAsync(ms)

describe('writing', () => {
  test('quick changes are written once, and then only what differs', async () => {
    const block = blockAt()
    for (const state of [{ a: 1 }, { a: 2 }, { a: 2, b: [1] }]) block.set(state)
    await later(500)
    // Compared with the saved `{ a: 2, b: [1] }`, `a` is gone and becomes null, `b` has the same
    // JSON and is left out, and `c` is a new key whose undefined becomes null.
    block.set({ b: [1], c: undefined })
    await later(500)
    expect({ writes: store.writes, saved: block.snapshot.saved }).toEqual({
      writes: [
        { a: 2, b: [1] },
        { a: null, c: null },
      ],
      saved: 'saved',
    })
  })

  test('a change during a write is written right after it', async () => {
    const open = Promise.withResolvers<void>()
    store.gate = open.promise
    const block = blockAt()
    block.set({ a: 1 })
    await later(500)
    // The held write already took `{ a: 1 }`. This change starts a 500 ms timer, but the running
    // flush makes another pass as soon as the first write ends, hence no wait below.
    block.set({ a: 2 })
    open.resolve()
    await later(0)
    expect({ writes: store.writes, pending: block.pending() }).toEqual({ writes: [{ a: 1 }, { a: 2 }], pending: false })
  })

  test('after six retries the failure shows; coming online writes all the same, once', async () => {
    store.isOffline = true
    const block = blockAt()
    block.set({ a: 1 })
    // The first try comes after 500 ms, the six retries after 1, 2, 4, 8, 16 and 32 s more, which
    // is 63 s. The last failure starts no timer, so from then on only a page event writes.
    await later(500 + 63_000)
    expect(block.snapshot.saveError).toContain('No answer came back')
    store.isOffline = false
    window.dispatchEvent(new Event('online'))
    await later(0)
    expect({ writes: store.writes, error: block.snapshot.saveError }).toEqual({ writes: [{ a: 1 }], error: null })
    window.dispatchEvent(new Event('online'))
    await later(10_000)
    expect(store.writes).toHaveLength(1)
  })

  test('on a network that has fallen silent, a write is given up and made again', async () => {
    store.gate = new Promise(() => {})
    const block = blockAt()
    block.set({ a: 1 })
    await later(500)
    block.set({ a: 2 })
    // Frees later requests only. The first still waits on the old promise until its 30 s limit
    // ends it, and so never reaches `writes`.
    store.gate = undefined
    await later(60_000)
    expect({ writes: store.writes, pending: block.pending() }).toEqual({ writes: [{ a: 2 }], pending: false })
  })

  test('a tick whose answer was lost, and that is taken away again, is gone from the store too', async () => {
    store.losesAnswers = true
    const block = blockAt()
    block.set({ a: true })
    await later(600)
    expect(store.rows.get('list')).toEqual({ a: true })
    // The failed write left `a` as a key with an unknown value, so the patch to `{}` still carries
    // `a: null`. Had `{}` been kept as the saved state, the patch would be empty and the tick
    // would stay stored.
    block.set({})
    store.losesAnswers = false
    await later(1000)
    expect({ stored: store.rows.get('list'), pending: block.pending() }).toEqual({
      stored: { a: null },
      pending: false,
    })
  })

  test('who goes on ticking in a silent network is told after a minute, until all is written', async () => {
    store.gate = new Promise(() => {})
    const block = blockAt()
    const told: boolean[] = []
    // Each change sets the retry count back to 0, so the retries never run out and only the age of
    // the failure can tell. The first write begins at 0.5 s and is given up at 30.5 s, 30 s old;
    // the next try ends at about 61.5 s, past the limit of 60 s.
    for (const a of [1, 2, 3]) {
      block.set({ a })
      await later(31_000)
      told.push(block.snapshot.saveError !== null)
    }
    store.gate = undefined
    await later(60_000)
    expect({ told, left: block.snapshot.saveError, writes: store.writes }).toEqual({
      told: [false, true, true],
      left: null,
      writes: [{ a: 3 }],
    })
  })

  test('what a block left unsaved is written without it', async () => {
    store.isOffline = true
    const block = blockAt()
    const leave = block.subscribe(() => {})
    block.set({ a: 1 })
    // Leaving with unsaved changes writes at once instead of after the delay. That try fails, and
    // the retry one second later stores the change and lets the block go.
    leave()
    await later(0)
    expect(home.drop).not.toHaveBeenCalledWith(block)
    store.isOffline = false
    await later(1000)
    expect(store.writes).toEqual([{ a: 1 }])
    expect(home.drop).toHaveBeenCalledWith(block)
  })

  test('it is never written for another person, and still is for the one who comes back', async () => {
    store.isOffline = true
    const block = blockAt()
    block.set({ a: 1 })
    await later(500)
    store.isOffline = false
    person = 'ben'
    await later(120_000)
    window.dispatchEvent(new Event('focus'))
    await later(0)
    expect(store.writes).toEqual([])
    person = 'ada'
    // No timer is left by now: the retry that met the other person returned without starting a new
    // one. The block is still among the writers, so the page event reaches it.
    window.dispatchEvent(new Event('focus'))
    await later(0)
    expect(store.writes).toEqual([{ a: 1 }])
  })

  test('without a message or a database the state stays in the page', async () => {
    const local = blockAt('list', '')
    local.set({ a: 1 })
    freshHost()
    person = ''
    // This block has a message but no database, so its write returns early: the change stays
    // unsaved, with neither an error nor a retry.
    const alone = blockAt()
    alone.set({ a: 2 })
    await alone.read(READ)
    await later(60_000)
    expect([local, alone].map((block) => [stateOf(block), block.snapshot.saved, block.snapshot.saveError])).toEqual([
      [{ a: 1 }, 'local', null],
      [{ a: 2 }, 'local', null],
    ])
  })
})

/**
 * Can be made twice without harm, since the item is taken out before it is appended: ticking `a`
 * in `['a', 'b']` gives `['b', 'a']`.
 */
const tick = (item: string) => (state: unknown) => {
  const { done = [] } = state as { done?: string[] }
  return { ...(state as object), done: [...done.filter((other) => other !== item), item] }
}

describe('reading', () => {
  test('the blocks of a message share one read', async () => {
    store.rows.set('one', { a: 1 }).set('two', { a: 2 })
    const blocks = ['one', 'two', 'three'].map((key) => blockAt(key))
    const onRow = vi.fn()
    await Promise.all(blocks.map((block) => block.read({ ...READ, onRow })))
    expect(blocks.map(stateOf)).toEqual([{ a: 1 }, { a: 2 }, undefined])
    // `three` has no row, so its listener isn't called.
    expect(onRow).toHaveBeenCalledTimes(2)
  })

  test('a block counts as read only once its state is there', async () => {
    store.rows.set('list', { a: 1 })
    const block = blockAt()
    const first = new Promise((resolve) => {
      block.subscribe(() => block.snapshot.loaded && resolve(stateOf(block)))
    })
    // An async listener puts a pause between the arrival of the row and its taking, in which
    // `loaded` must not be true yet.
    await block.read({ ...READ, onRow: async () => {} })
    expect(await first).toEqual({ a: 1 })
  })

  test('a person who comes during a read isn’t shown what the one before did', async () => {
    store.rows.set('list', { a: 'of Ada' })
    const slow = Promise.withResolvers<void>()
    store.gate = slow.promise
    const read = blockAt().read(READ)
    // Lets the request reach the store and copy Ada's rows before they are cleared below.
    await later(0)
    person = 'ben'
    store.gate = undefined
    store.rows.clear()
    const block = blockAt()
    const own = block.read(READ)
    slow.resolve()
    await Promise.all([read, own])
    expect(stateOf(block)).toBeUndefined()
  })

  test('a response that is older than the last change changes nothing', async () => {
    store.rows.set('list', { a: 'old' })
    const slow = Promise.withResolvers<void>()
    store.gate = slow.promise
    const block = blockAt()
    const read = block.read(READ)
    await later(0)
    store.gate = undefined
    block.set({ a: 'new' })
    await block.flush()
    // Nothing is pending any more, so only the moment of the change, later than the start of the
    // read, keeps the old row out. `set` also leaves no update that could be made again.
    slow.resolve()
    await read
    expect({ state: stateOf(block), pending: block.pending() }).toEqual({ state: { a: 'new' }, pending: false })
  })

  test.for<[string, number]>([
    ['is made again to what another window has stored', 0],
    ['also when it was stored before the response came', 1000],
  ])('a change during the read %s', async ([, wait]) => {
    store.rows.set('list', { done: ['a'], title: 'Old' })
    const slow = Promise.withResolvers<void>()
    store.gate = slow.promise
    const block = blockAt()
    const read = block.read(READ)
    await later(0)
    store.gate = undefined
    // With no row known yet, the tick gives `['b']`. Made again to the stored `['a']` it gives
    // `['a', 'b']` and keeps the title. The wait of 1000 ms outlasts the write delay of 500 ms, so
    // there a write precedes the held response.
    block.update(tick('b'), {})
    await later(wait)
    slow.resolve()
    await read
    expect(stateOf(block)).toEqual({ done: ['a', 'b'], title: 'Old' })
    await later(1000)
    expect(store.rows.get('list')).toEqual({ done: ['a', 'b'], title: 'Old' })
  })

  test('who ticks something and at once goes to another window finds the tick there', async () => {
    const [here, there] = [blockAt(), blockAt()]
    here.update(tick('a'), {})
    await later(100)
    // Leaving the window writes at once; 120 ms in all is too short for the delay of 500 ms.
    window.dispatchEvent(new Event('blur'))
    await later(20)
    await there.read(READ)
    there.update(tick('b'), {})
    await later(1000)
    expect(store.rows.get('list')).toEqual({ done: ['a', 'b'] })
  })

  test('a change in a window that was never left is made to what another computer has stored meanwhile', async () => {
    const [here, there] = [blockAt(), blockAt()]
    await here.read(READ)
    there.update(tick('a'), {})
    await later(1000)
    // With nothing pending, an update also starts a read. It finds `['a']`, and the tick of `b` is
    // made again to that.
    here.update(tick('b'), {})
    await later(1000)
    expect([store.rows.get('list'), stateOf(here)]).toEqual([{ done: ['a', 'b'] }, { done: ['a', 'b'] }])
  })

  test('a change made without a network is made to what another computer has stored by the time it comes back', async () => {
    const [laptop, desktop] = [blockAt(), blockAt()]
    laptop.update(tick('a'), {})
    await later(1000)
    store.isOffline = true
    laptop.update(tick('b'), {})
    await later(500 + 63_000)
    store.isOffline = false
    await desktop.read(READ)
    desktop.update(() => ({ done: ['c'] }), {})
    await later(1000)
    // A write after a failure reads first and finds `['c']`. Only updates newer than the last
    // stored one are made again, so `b` is added and `a`, stored before, doesn't return.
    window.dispatchEvent(new Event('online'))
    await later(1000)
    expect([store.rows.get('list'), stateOf(laptop)]).toEqual([{ done: ['c', 'b'] }, { done: ['c', 'b'] }])
  })

  test('a change while the block takes its row is kept', async () => {
    store.rows.set('list', { a: 'old' })
    const block = blockAt()
    // The listener runs before the row is taken, and a second check after it sees the change and
    // leaves the row aside.
    await block.read({ ...READ, onRow: () => block.set({ a: 'new' }) })
    expect(stateOf(block)).toEqual({ a: 'new' })
  })

  test('a state under an earlier key is taken over, and saved under the new one by the next read', async () => {
    store.rows.set('old', { a: 1 })
    const block = blockAt('new')
    const options = { fallbackKeys: ['older', 'old'], initial: {} }
    await block.read(options)
    expect({ state: stateOf(block), writes: store.writes }).toEqual({ state: { a: 1 }, writes: [] })
    // The first read only shows the earlier state. This one finds it in the block, different from
    // `initial` and without a row under the new key, and writes it without delay.
    await block.read(options)
    await later(0)
    expect(store.rows.get('new')).toEqual({ a: 1 })
  })

  test('a failed read is told and forgotten with the next', async () => {
    store.isOffline = true
    const block = blockAt()
    await block.read(READ)
    // A failed read counts as loaded too, so a view that waits for `loaded` isn't held up.
    expect(block.snapshot).toMatchObject({ loaded: true, saveError: expect.stringContaining('Load failed') })
    store.isOffline = false
    await block.read(READ)
    expect(block.snapshot.saveError).toBeNull()
  })
})

// An object has the hash of its JSON text, and a bigint, for which `JSON.stringify` throws, gets a
// hash instead of an error.
test.for([
  ['', 'ztntfp'],
  ['abc', '7aigaz'],
  [{ a: 1 }, blockStateHash('{"a":1}')],
  [1n, 'ztntfp'],
] as const)('the hash of %o is %s', ([value, hash]) => {
  expect(blockStateHash(value)).toBe(hash)
})

// Keys are compared only between two plain records; if either side is something else, the new
// state is the patch as a whole, with null for undefined.
test.for([
  [{}, { a: 1 }, { a: 1 }],
  [{ a: 1, b: { c: 1 } }, { b: { c: 1 } }, { a: null }],
  [{}, [1], [1]],
  [[1], { a: 1 }, { a: 1 }],
  [{}, undefined, null],
  [{}, { constructor: 1 }, { constructor: 1 }],
] as const)('from %j to %j: %j', ([saved, next, patch]) => {
  expect(patchOf(saved, next)).toEqual(patch)
})
