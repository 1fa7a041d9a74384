import { resizePage } from '@quendal/testing/page-size'
import { afterEach, expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { useIsMobile, useMediaQuery } from '.'

afterEach(() => void vi.unstubAllGlobals())

test('a phone ends at 767 px, and the hooks follow the viewport', async () => {
  await resizePage(768, 600)
  const { result } = await renderHook(() => [useIsMobile(), useMediaQuery('(min-width: 768px)')])
  await expect.poll(() => result.current).toEqual([false, true])
  await resizePage(767, 600)
  await expect.poll(() => result.current).toEqual([true, false])
})

test('a query is false in the first draw, and is asked anew when its text changes', async () => {
  const drawn: boolean[] = []
  const { rerender } = await renderHook((query = 'all') => drawn.push(useMediaQuery(String(query))))
  expect(drawn).toEqual([false, true])
  await rerender('print')
  expect(drawn.at(-1)).toBe(false)
})

test('without media queries the width of the window decides', async () => {
  await resizePage(500, 600)
  vi.stubGlobal('matchMedia', undefined)
  const { result } = await renderHook(() => [useIsMobile(), useMediaQuery('all')])
  expect(result.current).toEqual([true, false])
})
