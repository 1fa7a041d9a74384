import { heardConsole } from '@quendal/kit/testing/console'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { freshHost } from '../testing/fresh-host'
import {
  announceHostLoader,
  awaitHostLoader,
  declineCapabilities,
  getHostStore,
  hostLoaderSuspense,
  hostStoreVersion,
  isHostLoaderSettled,
  type RichContentHostLoader,
  readHostCapability,
  readHostLayer,
  registerKindHost,
  subscribeHost,
  warnHostMissing,
} from '.'

const reports = vi.hoisted(() => [] as { message: string; retry?: () => unknown }[])

vi.mock(import('@quendal/kit/chunk-loading'), async (original) => ({
  ...(await original()),
  reportChunkLoadError: (error, options) =>
    void reports.push({ message: String(error), retry: options?.retry as (() => unknown) | undefined }),
}))

let heard: ReturnType<typeof heardConsole>

beforeEach(() => {
  freshHost()
  reports.length = 0
  heard = heardConsole()
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const missingChunk = () => Object.assign(new Error('Loading chunk 7 failed'), { name: 'ChunkLoadError' })

describe('registering', () => {
  const appOf = () => readHostCapability('app')

  test('each registration raises the version once, adds to `app`, and takes back only what still stands', () => {
    const [hides, shows, own] = [() => true, () => false, () => false]
    const takeBack = registerKindHost({
      appName: 'Harbor Desk',
      app: { useHideReasoning: hides, useHideToolResults: own },
    })
    const before = appOf()
    registerKindHost({ app: { useHideReasoning: shows } })
    expect({ version: hostStoreVersion(), isNewRecord: appOf() !== before }).toEqual({ version: 2, isNewRecord: true })
    expect(appOf()).toEqual({ useHideReasoning: shows, useHideToolResults: own })

    takeBack()
    takeBack()
    expect({ version: hostStoreVersion(), ...getHostStore().host }).toEqual({
      version: 3,
      app: { useHideReasoning: shows },
    })
  })

  test('what is registered plainly is the layer "app", also once there are others', () => {
    registerKindHost({ appName: 'Desk' })
    expect([readHostLayer('appName', 'app'), readHostLayer('appName', 'default')]).toEqual(['Desk', undefined])
    registerKindHost({ appName: 'Any' }, 'default')
    expect([readHostLayer('appName', 'app'), readHostLayer('appName', 'default')]).toEqual(['Desk', 'Any'])
    expect(readHostCapability('appName')).toBe('Desk')
  })

  test('a listener that throws keeps the change from nobody', () => {
    const told = vi.fn()
    subscribeHost(() => {
      throw new Error('Bug')
    })
    const stop = subscribeHost(told)
    registerKindHost({ appName: 'Desk' })
    stop()
    registerKindHost({ appName: 'Other' })
    expect(told).toHaveBeenCalledTimes(1)
  })
})

describe('the loader', () => {
  function announced(loader: RichContentHostLoader): RichContentHostLoader {
    announceHostLoader(loader)
    return loader
  }

  test('without one there is nothing to wait for', () => {
    expect([isHostLoaderSettled(), awaitHostLoader(), hostLoaderSuspense()]).toEqual([true, undefined, undefined])
  })

  test('it runs once, for the first who waits; afterwards `use` finds its promise fulfilled', async () => {
    const load = vi.fn(async () => void registerKindHost({ appName: 'Desk' }))
    announced({ load })
    expect(isHostLoaderSettled()).toBe(false)
    const waiting = awaitHostLoader()
    expect(awaitHostLoader()).toBe(waiting)
    await waiting
    expect({ loads: load.mock.calls.length, appName: readHostCapability('appName') }).toEqual({
      loads: 1,
      appName: 'Desk',
    })
    expect([awaitHostLoader(), hostLoaderSuspense()]).toEqual([
      undefined,
      expect.objectContaining({ status: 'fulfilled' }),
    ])
  })

  test.for([
    [500, 15_000],
    ['soon', 15_000],
    [(): number => 2000, 2000],
    [(): number => Number.NaN, 15_000],
  ] as const)('a limit of %s is %i ms', async ([given, limit]) => {
    const onFailure = vi.fn(() => {
      throw new Error('Bug')
    })
    announced({ load: () => new Promise(() => {}), timeoutMs: given as number, onFailure })
    const waiting = awaitHostLoader()
    await vi.advanceTimersByTimeAsync(limit - 1)
    expect(onFailure).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(1)
    await waiting
    expect(onFailure).toHaveBeenCalledWith(expect.objectContaining({ reason: 'timeout', timeoutMs: limit }))
  })

  test('a load that comes after the limit brings its capabilities all the same', async () => {
    const loader = announced({
      load: async () => {
        await new Promise((resolve) => setTimeout(resolve, 20_000))
        registerKindHost({ appName: 'Desk' })
      },
    })
    const waiting = awaitHostLoader()
    await vi.advanceTimersByTimeAsync(15_000)
    await waiting
    expect({ failed: loader.failed, told: reports.map(({ message }) => message) }).toEqual({
      failed: true,
      told: ['ChunkLoadError: Loading chunk of the rich-content host failed: it did not load within 15s.'],
    })
    const version = hostStoreVersion()
    await vi.advanceTimersByTimeAsync(5000)
    expect({ failed: loader.failed, appName: readHostCapability('appName') }).toEqual({
      failed: false,
      appName: 'Desk',
    })
    expect(hostStoreVersion()).toBe(version + 2)
  })

  test('after a failed load the retry runs the loader again, and lands', async () => {
    const load = vi.fn(async () => void registerKindHost({ appName: 'Desk' })).mockRejectedValueOnce(missingChunk())
    const loader = announced({ load })
    subscribeHost(() => {
      throw new Error('Bug')
    })
    await awaitHostLoader()
    expect({ ...loader.failure, told: heard.error[0] }).toMatchObject({
      reason: 'rejected',
      told: '[@quendal/rich-content] The host loader failed; the engine runs on its bare defaults.',
    })
    await reports[0]?.retry?.()
    expect({ failed: loader.failed, appName: readHostCapability('appName'), loads: load.mock.calls.length }).toEqual({
      failed: false,
      appName: 'Desk',
      loads: 2,
    })
  })
})

test('what is missing is said once, after the loader has settled, unless it was declined', async () => {
  const loaded = Promise.withResolvers<void>()
  announceHostLoader({ load: () => loaded.promise })
  declineCapabilities(['app.useCanvas'])
  const warnAll = () => {
    for (const name of ['app.useCanvas', 'kindRegistry', 'constructor']) warnHostMissing(name, 'nothing happens')
  }
  warnAll()
  expect(heard.warn).toEqual([])
  loaded.resolve()
  await awaitHostLoader()
  warnAll()
  warnAll()
  expect(heard.warn).toEqual([
    '[@quendal/rich-content] The host registered no "kindRegistry", so nothing happens.',
    '[@quendal/rich-content] The host registered no "constructor", so nothing happens.',
  ])
})
