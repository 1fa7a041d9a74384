/*
 * Checks in a real browser that a citation outlives a failed load of its card: the first press
 * reports the failure, the second opens the card, and the keyboard ends on the marker again.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { CitationChip } from '.'

/**
 * Vitest lifts the mock below above the imports, so the set it reads has to be lifted as well.
 */
const { failsOnce } = vi.hoisted(() => ({ failsOnce: new Set<string>() }))

vi.mock(import('@quendal/kit/chunk-loading'), async (original) => ({
  ...(await original()),
  // `delete` returns true only while the word is in the set, so adding it once makes one load fail
  // and lets the next through to the real loader.
  loadChunk: (loader) =>
    failsOnce.delete('load') ? Promise.reject(new TypeError('Importing a module script failed.')) : loader(),
}))

afterEach(() => void vi.restoreAllMocks())

test('after a failed load the marker stays and the next press opens its card; the keyboard comes back', async () => {
  const heard = heardConsole()
  const onOpen = vi.fn()
  failsOnce.add('load')
  await render(<CitationChip face="marker" number={0} label="Report" excerpt="Orders rose." onOpen={onOpen} />)
  const marker = page.getByRole('button', { name: 'Source 0: Report' })
  const card = page.getByRole('dialog', { name: 'Report' })
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.poll(() => heard.error).toEqual(['[design-system] the card of a citation did not load'])
  await expect.element(marker).not.toHaveAttribute('aria-busy')

  await userEvent.keyboard('{Enter}')
  await expect.element(card.getByText('Orders rose.')).toBeVisible()
  await expect.element(page.getByRole('button', { name: 'Open source' })).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(card).not.toBeInTheDocument()
  await expect.element(marker).toHaveFocus()
  expect(onOpen).toHaveBeenCalledOnce()
})
