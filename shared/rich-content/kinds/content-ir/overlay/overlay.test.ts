/*
 * Checks when the overlay loader reads, tries again, clears and drops what it has read, and then
 * that an overlay from the database changes what a resolver answers. The first group runs the
 * loader on mocks with a clock and a viewer that the tests move by hand. The last test goes
 * through the shared platform with a client for each person.
 */
import { personDb } from '@quendal/data/testing/on-platform'
import { heardConsole } from '@quendal/kit/testing/console'
import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { ComponentResolver } from '../components'
import { createKindComponentOverlay } from './'
import { KindComponentOverlayLoader, type OverlayPorts } from './overlay-loader'

const platform = await sharedPlatform()

beforeEach(freshHost)
afterEach(() => void vi.restoreAllMocks())

describe('when it reads', () => {
  function loaderWith(readRows: OverlayPorts['readRows'] = async () => []) {
    // The loader gets this same object as viewer and clock, so a test changes who looks, or what
    // time it is, by writing to it between two calls.
    const world = { now: 0, userId: 'ada' as string | null, laneOpen: false }
    const target = { setOverlay: vi.fn(), clearOverlay: vi.fn(), setOverlayViewerProbe: vi.fn() }
    const read = vi.fn(readRows)
    const reportError = vi.fn()
    const loader = new KindComponentOverlayLoader(target, {
      viewer: () => world,
      readOrganizationIds: async () => ['harbor'],
      readRows: read,
      reportError,
      now: () => world.now,
    })
    return { world, target, read, reportError, loader }
  }

  test('once for each viewer, and for the admin lane; for nobody it clears', async () => {
    const { world, target, read, loader } = loaderWith()
    // Two calls at once share one read, and the call after them finds the viewer unchanged and
    // reads nothing.
    await Promise.all([loader.sync(), loader.sync()])
    await loader.sync()
    expect(read).toHaveBeenCalledTimes(1)
    world.laneOpen = true
    await loader.sync()
    expect(read).toHaveBeenCalledTimes(2)
    // Forgets the earlier calls, so that only a clear made for nobody is counted below.
    target.clearOverlay.mockClear()
    world.userId = null
    await loader.sync()
    expect({ reads: read.mock.calls.length, cleared: target.clearOverlay.mock.calls.length }).toEqual({
      reads: 2,
      cleared: 1,
    })
  })

  test('after 5, 15, 30 and 60 seconds when it fails; what was there for the same person stays', async () => {
    const { world, target, read, reportError, loader } = loaderWith(() => Promise.reject(new Error('offline')))
    const times: number[] = []
    read.mockImplementation(() => {
      times.push(world.now / 1000)
      return Promise.reject(new Error('offline'))
    })
    // The clock moves a second at a time, up to 300. The gaps between 0, 5, 20, 50 and 110 are the
    // four waits, and after the fifth failure no more reads come by themselves.
    for (world.now = 0; world.now <= 300_000; world.now += 1000) await loader.sync()
    expect({ times, reports: reportError.mock.calls.length }).toEqual({ times: [0, 5, 20, 50, 110], reports: 1 })
    read.mockResolvedValue([])
    // Passing `true` reads again although the tries are used up.
    await loader.sync(true)
    expect(target.setOverlay).toHaveBeenCalledTimes(1)
  })

  test('what came for one person is dropped when another looks', async () => {
    // Held open by hand, so that the viewer can change between the start of the read and its
    // answer.
    const rows = Promise.withResolvers<[]>()
    const { world, target, loader } = loaderWith(() => rows.promise)
    const first = loader.sync()
    world.userId = 'ben'
    rows.resolve([])
    await first
    expect(target.setOverlay).not.toHaveBeenCalled()
  })
})

test('Ada sees contacts in a way of her own, and Ben as everybody does', async () => {
  heardConsole()
  const { ada, ben } = DEMO_PEOPLE
  const keys: (string | undefined)[] = []
  for (const person of [ada, ben]) {
    freshHost()
    const { client } = await personDb(platform, person)
    registerKindHost({ kindDataClient: () => client, kindViewer: { actorId: () => person.id } })
    const resolver = new ComponentResolver({
      // The only compiled entry has the key `contact`, so `contact_compact` can come from nowhere
      // but the overlay.
      compiledEntries: () => [
        { kind: 'contact', platform: 'web', role: 'output', componentKey: 'contact', source: 'compiled', config: {} },
      ],
    })
    await createKindComponentOverlay(resolver, { reportError: console.error }).sync()
    keys.push(resolver.resolve('contact', 'web', 'output')?.componentKey)
  }
  expect(keys).toEqual(['contact_compact', 'contact'])
})
