import { afterEach, expect, test, vi } from 'vitest'
import { exportDocument } from '../export/export-document'
import { PACKAGE_FONTS } from '../testing/font-packages'
import { fontFilesBeside } from './fetch-font-file'
import { fontLoadersFrom } from './font-loaders'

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

test('without the font of its Japanese letters no PDF is written, while one sign more or less stops none', async () => {
  const fonts = { ...PACKAGE_FONTS, cjk: fontLoadersFrom(async () => null).cjk }
  await expect(exportDocument('田中さん', 'pdf', { fonts })).rejects.toThrow(
    'has not arrived yet, so no PDF was written',
  )
  const { notices } = await exportDocument('Tea ᠮ', 'pdf', { fonts })
  expect(notices.map(({ code }) => code)).toEqual(['glyph-substituted'])
})
