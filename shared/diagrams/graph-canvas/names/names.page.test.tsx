/*
 * Tries name chips in a real browser, on a canvas of two labelled boxes. Each test renders the
 * canvas with names in place of cards, waits for a box to be visible and acts on its chip, then
 * polls, since the canvas answers a little later.
 */
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { boxOf, drag, graphOf, placeOf, TestCanvas } from '../testing/canvas'

const named = graphOf('ab')
const GRAPH = { ...named, nodes: named.nodes.map((node) => ({ ...node, data: { label: `Box ${node.id}` } })) }
const NAMES = { density: 'names' as const, nameOf: (node: { data: { label?: unknown } }) => String(node.data.label) }

test('a press on a name counts once, and reaches the card below', async () => {
  await render(<TestCanvas {...GRAPH} arrangement={NAMES} />)
  const chip = (await boxOf('a')).querySelector('[data-graph-name-chip]') as Element
  await userEvent.click(chip)
  await expect.poll(async () => (await boxOf('a')).classList.contains('selected')).toBe(true)
  // With Control held the second box joins the first in the selection. If the canvas saw both the
  // press and its copy, the box would be selected and deselected again, and the count would stay
  // below 2.
  await userEvent.keyboard('{Control>}')
  await userEvent.click((await boxOf('b')).querySelector('[data-graph-name-chip]') as Element)
  await userEvent.keyboard('{/Control}')
  await expect.poll(() => document.querySelectorAll('.react-flow__node.selected').length).toBe(2)
})

test('a name is dragged like its card', async () => {
  await render(<TestCanvas {...GRAPH} arrangement={NAMES} />)
  const box = await boxOf('a')
  drag(box.querySelector('[data-graph-name-chip]') as Element, 50, 50)
  // The box a starts at x 0 and y 100, as graphOf places it, so any other place shows that the
  // drag arrived.
  await expect.poll(() => placeOf(box)).not.toBe('0 100')
})
