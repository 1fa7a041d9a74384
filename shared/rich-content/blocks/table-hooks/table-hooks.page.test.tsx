/*
 * Draws the table hooks in a browser, first with no host registered, then with one registered
 * between two draws. Both tests begin with freshHost, since registering changes what later draws
 * find.
 */
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { settings } from '@quendal/settings'
import { beforeEach, expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { useOpenDataTable, useOpenSaveToTable, useTableDoors } from './'

beforeEach(freshHost)

test('without a host nothing can be saved, and tables open on the web site', async () => {
  const opened = vi.spyOn(window, 'open').mockReturnValue(null)
  const { result } = await renderHook(() => [useOpenSaveToTable(), useTableDoors(), useOpenDataTable()] as const)
  // The slash has to arrive as %2F, or the id would become two parts of the path.
  result.current[2]('a/b')
  expect([...result.current.slice(0, 2), opened.mock.calls[0]?.[0]]).toEqual([
    undefined,
    undefined,
    `${settings.web}/data/a%2Fb`,
  ])
})

test('a component keeps the hooks that it found at its first draw', async () => {
  const early = await renderHook(() => useOpenSaveToTable())
  const open = () => {}
  registerKindHost({ useOpenSaveToTable: () => open })
  // Drawing again must not pick up the host registered since.
  await early.rerender()
  const late = await renderHook(() => useOpenSaveToTable())
  expect([early.result.current, late.result.current]).toEqual([undefined, open])
})
