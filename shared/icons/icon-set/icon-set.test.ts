import { expect, onTestFinished, test, vi } from 'vitest'
import { hasSetIcon, iconNameCandidates, loadSetIcon } from '.'

test('a name is tried as given, then without the prefix and the ending of its aliases', () => {
  expect(iconNameCandidates('LucideMapIcon')).toEqual(['LucideMapIcon', 'MapIcon', 'LucideMap', 'Map'])
  expect(iconNameCandidates('Icon')).toEqual(['Icon'])
})

test('every alias gives the one component of its icon', async () => {
  const icons = await Promise.all(['CircleAlert', 'AlertCircle', 'LucideAlertCircleIcon'].map(loadSetIcon))
  expect([...new Set(icons)]).toEqual([expect.any(Function)])
})

test.for([
  'toString',
  'constructor',
  '__proto__',
  'Icon',
  'LucideIcon',
  'LucideProvider',
  'icons',
  'createLucideIcon',
  'default',
])('%s is no icon', async (name) => {
  expect(await hasSetIcon(name)).toBe(false)
})

test('a failed load of the set is forgotten, and the next success is announced', async () => {
  const recovered = vi.fn()
  const loadChunk = vi.fn(async () => ({ default: {} })).mockRejectedValueOnce(new Error('Failed to load chunk'))
  Reflect.deleteProperty(globalThis, Symbol.for('quendal.icons.set-namespace'))
  vi.resetModules()
  vi.doMock('@quendal/kit/chunk-loading', () => ({
    loadChunk,
    reportChunkLoadError: () => {},
    announceChunkLoadRecovered: recovered,
  }))
  onTestFinished(() => void Reflect.deleteProperty(globalThis, Symbol.for('quendal.icons.set-namespace')))
  const { loadSetNamespace } = await import('./set-namespace')

  await expect(loadSetNamespace()).rejects.toThrow('Failed to load chunk')
  await Promise.all([loadSetNamespace(), loadSetNamespace()])
  expect(loadChunk).toHaveBeenCalledTimes(2)
  expect(recovered.mock.calls).toEqual([['icons']])
})
