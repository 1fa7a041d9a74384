/*
 * Tests the resolver from outside, with a fake clock and loaders whose responses the tests
 * control. The first group checks which of the compiled, shared, organization's and person's rows
 * wins, and that the choice follows the current viewer. The second group checks reading: how often
 * the loader is called, when a failed read is repeated, what shows while a response is late, and
 * which of two overlapping reads counts.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { KindComponentRow } from '../tables'
import { ComponentResolver, type ComponentResolverOptions } from './component-resolver'

beforeEach(() => {
  // Replaces the date as well as the timers, so the age of an answer changes only when a test
  // moves the clock. The returned function is run by Vitest after each test.
  vi.useFakeTimers()
  return () => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
  }
})

/**
 * The id equals the component key, which is what lets b win over a when two rows share one
 * updatedAt.
 */
const row = (componentKey: string, more: Partial<KindComponentRow> = {}): KindComponentRow => ({
  id: componentKey,
  kind: 'chart',
  platform: 'web',
  role: 'output',
  componentKey,
  source: 'code',
  config: {},
  isActive: true,
  componentSource: null,
  propsTransform: null,
  pinnedKindVersion: null,
  updatedAt: '2026-01-01',
  createdBy: null,
  ...more,
})
const ofAda = (key: string, more = {}) => row(key, { audienceUserId: 'ada', ...more })
const ofHarbor = (key: string, more = {}) => row(key, { audienceOrganizationId: 'harbor', ...more })
const keyIn = (resolver: ComponentResolver) => resolver.resolve('chart', 'web', 'output')?.componentKey
/**
 * The async form also lets promise callbacks run, so later(0) is enough for a response that has
 * just come to land.
 */
const later = (ms: number) => vi.advanceTimersByTimeAsync(ms)

describe('which view counts', () => {
  const compiled = { compiledEntries: () => [row('compiled')] }

  // Each case gives a name, the shared rows, the rows in the overlay and the key that must win.
  // The viewer is ada, a member of harbor. Her row from 2020 beats harbor's from 2026, since whose
  // row it is counts before its age.
  test.for([
    ['the page’s own, when there is nothing else', [], [], 'compiled'],
    ['the shared one before it', [row('shared')], [], 'shared'],
    ['an organization’s before that', [row('shared')], [ofHarbor('ours')], 'ours'],
    ['the person’s before all, however old', [], [ofHarbor('ours'), ofAda('mine', { updatedAt: '2020' })], 'mine'],
    ['the newer of two', [], [ofHarbor('new', { updatedAt: '2027' }), ofHarbor('old')], 'new'],
    ['the greater id of two from one time', [], [ofHarbor('a'), ofHarbor('b')], 'b'],
    [
      'none that is switched off, foreign, or for two',
      [],
      [
        ofAda('off', { isActive: false }),
        row('foreign', { audienceUserId: 'ben' }),
        ofAda('both', { audienceOrganizationId: 'harbor' }),
      ],
      'compiled',
    ],
  ] as const)('%s', ([, shared, rows, key]) => {
    const resolver = new ComponentResolver(compiled)
    resolver.ingestDbRows(shared)
    resolver.setOverlay({ viewerId: 'ada', organizationIds: ['harbor'], rows })
    expect(keyIn(resolver)).toBe(key)
  })

  test('a shared view that is switched off is still known', () => {
    const resolver = new ComponentResolver()
    // No fallback is set, so the result shows that the row itself is returned with isActive false
    // and not skipped as an overlay row would be.
    resolver.recordKindAnswer('chart', 'web', [row('shared', { isActive: false })])
    expect(resolver.resolve('chart', 'web', 'output')).toMatchObject({ isActive: false, resolvedBy: 'db', layer: null })
  })

  test('one person’s views never show for the next, and the same ones twice are no news', () => {
    const resolver = new ComponentResolver(compiled)
    let viewer = 'ada'
    // The probe reads the variable at each call, so changing viewer below is enough to hide the
    // overlay without another setOverlay.
    resolver.setOverlayViewerProbe(() => viewer)
    const layers = { viewerId: 'ada', organizationIds: [], rows: [ofAda('mine')] }
    const told = vi.fn()
    resolver.subscribeKind('chart', told)
    resolver.setOverlay(layers)
    resolver.setOverlay(layers)
    expect({ key: keyIn(resolver), told: told.mock.calls.length }).toEqual({ key: 'mine', told: 1 })
    viewer = 'ben'
    expect(keyIn(resolver)).toBe('compiled')
  })
})

describe('reading', () => {
  // The options are spread last, so a test can replace the loader or the error report too.
  function reading(loadForKind: NonNullable<ComponentResolverOptions['loadForKind']>, options = {}) {
    const load = vi.fn(loadForKind)
    const errors: string[] = []
    const reportError = ({ message }: { message: string }) => void errors.push(message)
    return { load, errors, resolver: new ComponentResolver({ loadForKind: load, reportError, ...options }) }
  }
  const refuse = () => Promise.reject(new Error('offline'))

  test('a kind is read once, and its listeners hear of a change only', async () => {
    const { load, resolver } = reading(async () => [row('shared')])
    const told = vi.fn()
    resolver.subscribeKind('chart', told)
    // The second call joins the read that the first began, and the third finds an answer. The
    // later refresh(0) does read again, but its row has the same fields, so no listener is told.
    await Promise.all([resolver.ensureComponent('chart', 'web'), resolver.ensureComponent('chart', 'web')])
    await resolver.ensureComponent('chart', 'web')
    expect({ key: keyIn(resolver), loads: load.mock.calls.length, told: told.mock.calls.length }).toEqual({
      key: 'shared',
      loads: 1,
      told: 1,
    })
    await resolver.refresh(0)
    expect({ loads: load.mock.calls.length, told: told.mock.calls.length }).toEqual({ loads: 2, told: 1 })
  })

  test('a failed read is tried again after 1, 5 and 15 seconds, and then when the network is back', async () => {
    // The test needs a window on which it can dispatch the online event; a bare EventTarget is
    // enough.
    vi.stubGlobal('window', new EventTarget())
    const { load, resolver } = reading(refuse)
    await resolver.ensureComponent('chart', 'web')
    // Each wait adds to those before, so reads start at 0, 1000, 6000 and 21,000 ms. The last row
    // shows ten more minutes without a fifth.
    for (const [wait, loads] of [
      [999, 1],
      [1, 2],
      [5000, 3],
      [15_000, 4],
      [600_000, 4],
    ] as const) {
      await later(wait)
      expect([wait, load.mock.calls.length]).toEqual([wait, loads])
    }
    load.mockImplementation(async () => [row('shared')])
    window.dispatchEvent(new Event('online'))
    await later(0)
    expect(keyIn(resolver)).toBe('shared')
  })

  test('a refused one waits for whoever asks anew', async () => {
    const { load, resolver } = reading(refuse, { retriesFailedRead: () => false })
    await resolver.ensureComponent('chart', 'web')
    await later(60_000)
    // The default age leaves a refused read alone, while an age of zero forgets the refusal and
    // reads.
    await resolver.refresh()
    expect(load).toHaveBeenCalledTimes(1)
    await resolver.refresh(0)
    expect(load).toHaveBeenCalledTimes(2)
  })

  test('after ten seconds the generic view may show, until the response comes', async () => {
    const response = Promise.withResolvers<KindComponentRow[]>()
    const { errors, resolver } = reading(() => response.promise)
    void resolver.ensureComponent('chart', 'web')
    // The pair is settled, then failed. Giving up makes both true; the late response clears failed
    // but leaves the kind settled.
    const state = () => [resolver.readSettledFor('chart', 'web'), resolver.readFailedFor('chart', 'web')]
    expect(state()).toEqual([false, false])
    await later(10_000)
    expect(state()).toEqual([true, true])
    expect(errors).toEqual([expect.stringContaining('did not answer within 10000ms')])
    response.resolve([row('shared')])
    await later(0)
    expect([...state(), keyIn(resolver)]).toEqual([true, false, 'shared'])
  })

  test('the newest read counts, whichever ends last', async () => {
    const responses = [Promise.withResolvers<KindComponentRow[]>(), Promise.withResolvers<KindComponentRow[]>()]
    const { resolver } = reading(() => responses.shift()?.promise ?? Promise.resolve([]))
    // Both are taken out before the loader shifts them off the list, so the test can still answer
    // them in reverse order.
    const [old, recent] = responses
    const first = resolver.ensureComponent('chart', 'web')
    // An age of zero starts a second read although the first is still under way.
    const second = resolver.refreshKind('chart', 'web', 0)
    recent?.resolve([row('new')])
    await second
    old?.resolve([row('old')])
    await first
    expect(keyIn(resolver)).toBe('new')
  })

  test.for(['resolve', 'reject'] as const)('a read ends quietly when the rows are replaced (%s)', async (end) => {
    const response = Promise.withResolvers<KindComponentRow[]>()
    const { resolver } = reading(() => response.promise)
    const read = resolver.ensureComponent('chart', 'web')
    resolver.replaceDbRows([])
    if (end === 'resolve') response.resolve([row('old')])
    else response.reject(new Error('offline'))
    // A rejection from the abandoned read must not reach the caller either, and neither ending may
    // bring back the old row.
    await expect(read).resolves.toBeUndefined()
    expect(keyIn(resolver)).toBeUndefined()
  })
})
