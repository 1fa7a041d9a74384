import { expect, test, vi } from 'vitest'
import { loadPart } from './load-part'

test('without a network a person is told at once, and the next try loads the part', async () => {
  vi.stubGlobal('navigator', { onLine: false })
  const load = vi
    .fn(async () => 'loaded')
    .mockRejectedValueOnce(new TypeError('Failed to fetch dynamically imported module: https://a.example/b.js'))
  await expect(loadPart(load)).rejects.toThrow('needs the internet once')
  expect(await loadPart(load)).toBe('loaded')
})
