import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { heardConsole } from '../../testing/console'

/**
 * Real event targets, so that dispatched events reach the listeners the modules add. The `href` is
 * the base against which a file such as '/parts/a.js' is resolved.
 */
const page = Object.assign(new EventTarget(), {
  document: Object.assign(new EventTarget(), { visibilityState: 'visible' }),
  location: { href: 'https://app.example/pages/index.html' },
  reportError: vi.fn(),
})
const navigator = { onLine: true }
vi.stubGlobal('window', page)
vi.stubGlobal('navigator', navigator)
// The module watches the window that it finds when it loads.
const core = await import('.')
/**
 * The same module instance that a report imports later, so `setImporter` and `resetRetries` act on
 * the queue that reports fill.
 */
const queue = await import('./retry-queue')

/**
 * Without a file the message names nothing that could be imported again, so such a failure needs a
 * `retry` of its own to be filed.
 */
const failed = (file = '') =>
  new TypeError(file ? `Failed to fetch dynamically imported module: ${file}` : 'Importing a module script failed.')
/**
 * The stack is set by hand because it decides the case: a frame below the heading means that
 * running code threw.
 */
const syntaxError = (stack: string) => Object.assign(new SyntaxError('Cut off'), { stack })

/**
 * Only the return of the network fires an event; going offline just changes the flag.
 */
function setOnline(onLine: boolean): void {
  navigator.onLine = onLine
  if (onLine) page.dispatchEvent(new Event('online'))
}

let events: unknown[]
for (const type of ['orvek:chunk-load-error', 'orvek:chunk-load-recovered']) {
  page.addEventListener(type, (event) => events.push((event as CustomEvent).detail))
}

// With the clock at 0, `Date.now()` reads as the time elapsed in the test.
beforeEach(() => {
  events = []
  navigator.onLine = true
  vi.useFakeTimers({ now: 0 })
})
// The queue is reset while the fake timers are still in place, since its pending timeouts belong
// to them.
afterEach(() => {
  queue.resetRetries()
  vi.useRealTimers()
})

// 'Loading CSS chunk failed' is refused because the pattern wants an id between 'chunk' and
// 'failed'. The bare string is refused although its text matches, as only an object's `message` is
// read.
test.for([
  [failed(), true],
  [new Error('Loading CSS chunk app-7 failed'), true],
  [new Error('Loading CSS chunk failed'), false],
  [{ name: 'ChunkLoadError' }, true],
  [{ phase: 'loading', moduleId: 'a' }, true],
  [{ phase: 'loading', moduleId: '' }, false],
  [syntaxError('SyntaxError: Cut off'), true],
  [syntaxError('SyntaxError: Cut off\n  at parse'), false],
  ['Importing a module script failed.', false],
  [null, false],
] as const)('%o is a failed chunk: %s', ([error, is]) => {
  expect(core.isChunkLoadFailure(error)).toBe(is)
})

// The match ends at the extension, which drops '?v=2'. '/data.json' doesn't count as a '.js' file,
// because the pattern needs a word boundary after the extension.
test('a source is the file that the message names, else the message', () => {
  expect(
    [failed('https://app.example/a-1.js?v=2'), failed('(/parts/b.css)'), failed('/data.json'), {}].map(
      core.chunkSourceOf,
    ),
  ).toEqual([
    'https://app.example/a-1.js',
    '/parts/b.css',
    'Failed to fetch dynamically imported module: /data.json',
    'ChunkLoadError',
  ])
})

describe('a load', () => {
  test('is tried at once without a network, and the alternative is only for its failure', async () => {
    setOnline(false)
    const alternative = { offline: () => 'kept' }
    expect(await core.loadWithRecovery(async () => 'from disk', alternative)).toBe('from disk')
    expect(await core.loadWithRecovery<string>(() => Promise.reject(failed()), alternative)).toBe('kept')
    await expect(core.loadWithRecovery<string>(() => Promise.reject(new Error('Bug')), alternative)).rejects.toThrow(
      'Bug',
    )
  })

  test('that failed offline waits for the network, and is tried once more', async () => {
    setOnline(false)
    // It fails on the second call too. That error is marked as the network's, so it still counts
    // as an offline failure although the browser is online by then.
    const loader = vi.fn(() => Promise.reject(failed()))
    const load = core.loadChunk(loader).catch(core.isOfflineChunkFailure)
    await vi.advanceTimersByTimeAsync(60_000)
    expect(loader).toHaveBeenCalledTimes(1)
    setOnline(true)
    expect([await load, loader.mock.calls.length]).toEqual([true, 2])
  })

  test.for([
    [200, true],
    [404, false],
  ] as const)('whose file answers %d is the fault of the network: %s', async ([status, marked]) => {
    // Answers the HEAD request that follows a failure while online. With 200 the file exists, so
    // the error gets the offline mark; the load rejects either way.
    vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response(null, { status }))
    const load = core.loadChunk(() => Promise.reject(failed('https://app.example/a.js')))
    expect(await load.catch(core.isOfflineChunkFailure)).toBe(marked)
  })
})

describe('a failure', () => {
  test('is announced and retried, by its file when it brings no retry; offline it is only filed', async () => {
    const importer = vi.fn(async () => {})
    queue.setImporter(importer)
    setOnline(false)
    core.reportChunkLoadError(failed('/parts/a.js'))
    // The first report starts the import of the queue, and the failure is filed only once that has
    // arrived. The clock must not move before then.
    await vi.dynamicImportSettled()
    navigator.onLine = true
    core.reportChunkLoadError(failed('/parts/a.js'), { standIn: true })
    core.reportChunkLoadError(new Error('Bug'))
    await vi.advanceTimersByTimeAsync(2000)
    // Both reports resolve to the same file key, so the first delay of 2000 ms ends in a single
    // import. The plain 'Bug' error was never filed.
    expect(importer.mock.calls).toEqual([['https://app.example/parts/a.js']])
    expect(events).toEqual([
      { message: failed('/parts/a.js').message, offline: false, standIn: true, source: '/parts/a.js' },
      { source: '/parts/a.js' },
    ])
  })

  test('is retried on a rising backoff, and given up after half an hour', async () => {
    const times: number[] = []
    const retry = () => {
      times.push(Date.now() / 1000)
      throw failed()
    }
    for (const _ of [1, 2, 3]) queue.retryFailure('part', failed(), { retry })
    await vi.runAllTimersAsync()
    // The times are running sums of the delays: 2, 2+4, 6+8, 14+15, 29+30, then 60 more each time.
    // The try at 1799 s is still within the 1800 s limit and schedules another; after the one at
    // 1859 s the source is dropped. Filing the same `retry` three times adds no extra tries.
    expect([times.slice(0, 7), times.at(-1), events]).toEqual([[2, 6, 14, 29, 59, 119, 179], 1859, []])
  })

  test.for([
    ['the network returns', 500, () => setOnline(true)],
    ['the window shows again', 2000, () => page.document.dispatchEvent(new Event('visibilitychange'))],
  ] as const)('is retried early when %s, after %d ms of rest', async ([, restMs, happen]) => {
    const retry = vi.fn(() => Promise.reject(failed()))
    queue.retryFailure('part', failed(), { retry })
    // The first retry runs at 2000 ms and starts the rest; the next timer is not due before 6000
    // ms. So a second call can come only from the event, and one millisecond short of the rest it
    // must not.
    await vi.advanceTimersByTimeAsync(2000 + restMs - 1)
    happen()
    expect(retry).toHaveBeenCalledTimes(1)
    await vi.advanceTimersByTimeAsync(1)
    happen()
    expect(retry).toHaveBeenCalledTimes(2)
  })

  test('whose retry throws is reported and never asked for again', async () => {
    const heard = heardConsole()
    const bug = new Error('Bug')
    const retry = vi.fn(() => Promise.reject(bug))
    queue.retryFailure('part', failed(), { retry })
    // Running every timer would bring out a further retry if one were still scheduled.
    await vi.runAllTimersAsync()
    expect([retry.mock.calls.length, heard.error, page.reportError.mock.calls, events]).toEqual([
      1,
      ['[chunk-load-recovery] part loaded on a retry but threw — not trying it again'],
      [[bug]],
      [],
    ])
  })

  test('is kept quiet while the page unloads, and no longer once it has stayed', async () => {
    // Recording has to start before 'beforeunload', because the filter wraps the console functions
    // that it finds at that moment.
    const heard = heardConsole()
    const fail = () => {
      core.reportChunkLoadError(failed())
      console.error(failed())
    }
    page.dispatchEvent(new Event('beforeunload'))
    // Lets the microtask run in which the module looks whether the unload was cancelled.
    await Promise.resolve()
    fail()
    console.error('Something else')
    expect([events, heard.error]).toEqual([[], ['Something else']])

    // This listener runs after the module's own, so the cancelling shows only in the microtask.
    // The mark is then taken back and the console restored.
    page.addEventListener('beforeunload', (event) => event.preventDefault(), { once: true })
    page.dispatchEvent(new Event('beforeunload', { cancelable: true }))
    await Promise.resolve()
    fail()
    expect([events.length, heard.error.length]).toEqual([1, 2])
  })
})
