/*
 * Draws long texts in a real page and counts what must not grow with their 500 pieces: size
 * observers and loaded files.
 */
import { benchmark } from '@quendal/testing/benchmark'
import { expect, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import ChatMarkdown from './markdown/chat-markdown/chat-markdown'

const fetched = (file: string) =>
  performance.getEntriesByType('resource').filter(({ name }) => name.includes(file)).length

/** Draws a text that holds 500 of a piece, and waits until all are there. */
async function draw500(piece: string, selector: string): Promise<void> {
  const { container } = await render(<ChatMarkdown withoutHost>{piece.repeat(500)}</ChatMarkdown>)
  await expect.poll(() => container.querySelectorAll(selector).length, { timeout: 60_000 }).toBe(500)
}

benchmark('A text with 500 tables', async (row) => {
  const observe = vi.spyOn(ResizeObserver.prototype, 'observe')
  await draw500('| a | b |\n|---|---|\n| 1 | 2 |\n\nAnd:\n\n', 'table')
  // The contexts are the observers that `observe` was called on, so the set counts different
  // observers and not calls.
  row('size observers', new Set(observe.mock.contexts).size, 1)
})

benchmark('A text with 500 links and quotes', async (row) => {
  // Clears the entries of earlier loads, which `fetched` would otherwise count as well.
  performance.clearResourceTimings()
  await draw500('> See [the map](https://maps.example).\n\nAnd:\n\n', 'blockquote a')
  row('loads of the menu of links', fetched('link-hover-menu'), 0)
  row('loads of the menu of copies, and of what copies', fetched('copy-menu-popover') + fetched('rich-copy'), 0)
})
