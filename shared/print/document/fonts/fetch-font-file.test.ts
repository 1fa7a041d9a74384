import { afterEach, expect, test, vi } from 'vitest'
import { fontFilesBeside } from './fetch-font-file'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test.for([
  ['the letters of a text', true, 'font'],
  ['a single sign', false, null],
] as const)('a font that has not arrived yet is waited for only where it brings %s', async ([, isNeeded, expected]) => {
  vi.useFakeTimers()
  vi.stubGlobal('navigator', { onLine: true })
  const answers = [503, 503, 200].map((status) => new Response('font', { status }))
  vi.stubGlobal('fetch', async () => answers.shift())
  const reading = fontFilesBeside(() => 'https://pages.test/index.html')('noto-sans-jp/400.css', isNeeded)
  await vi.runAllTimersAsync()
  const bytes = await reading
  expect(bytes && new TextDecoder().decode(bytes)).toBe(expected)
})
