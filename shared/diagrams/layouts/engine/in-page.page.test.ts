/*
 * Arranges a chain of 2,000 boxes, few enough to still go to the engine, and checks their order
 * along x and that one `Worker` was made.
 */
import { expect, test, vi } from 'vitest'
import { arrangeGraph } from '../arrange/arrange-graph'
import { chain, graphOf, inOrder, placesOf } from '../testing/graphs'

test('the engine has a thread of its own, and a stack for long chains', async () => {
  const workers = vi.spyOn(window, 'Worker')
  const { nodes, edges } = graphOf(chain(2000))
  const places = placesOf(await arrangeGraph(nodes, edges, { fold: false }))
  expect(inOrder(places, 'x')).toEqual(nodes.map(({ id }) => id))
  expect(workers).toHaveBeenCalledOnce()
})
