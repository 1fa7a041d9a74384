/*
 * Renders a grid of 2,000 boxes joined in one chain, then moves the view and drags one box, and
 * reports how many different boxes were drawn during each.
 */
import { benchmark } from '@quendal/testing/benchmark'
import { expect } from 'vitest'
import { render } from 'vitest-browser-react'
import { boxOf, drag, drawn, TestCanvas } from '../testing/canvas'

const COUNT = 2000
const COLUMNS = 50

const nodes = Array.from({ length: COUNT }, (_, at) => ({
  id: `${at}`,
  type: 'box',
  position: { x: (at % COLUMNS) * 200, y: Math.floor(at / COLUMNS) * 100 },
  data: {},
}))
/**
 * The slice shifts the index by one: at 0 it holds box 1, which gives a line from 0 to 1.
 */
const edges = nodes.slice(1).map(({ id }, at) => ({ id: `to ${id}`, type: 'line', source: `${at}`, target: id }))

benchmark('A canvas of 2,000 boxes', async (row) => {
  await render(<TestCanvas nodes={nodes} edges={edges} />)
  const box = await boxOf('101')
  await expect.poll(() => drawn.length).toBeGreaterThanOrEqual(COUNT)
  const viewport = document.querySelector<HTMLElement>('.react-flow__viewport')

  const before = viewport?.style.transform
  // Emptied in place, since an imported binding can't be assigned. Earlier draws would count
  // otherwise.
  drawn.length = 0
  drag(document.querySelector('.react-flow__pane') as Element, 90, 60)
  await expect.poll(() => viewport?.style.transform).not.toBe(before)
  row('boxes drawn while the view is moved', new Set(drawn).size, 0)

  const place = box.style.transform
  drawn.length = 0
  drag(box, 30, 20)
  await expect.poll(() => box.style.transform).not.toBe(place)
  row('boxes drawn while one is dragged', new Set(drawn).size, 1)
})
