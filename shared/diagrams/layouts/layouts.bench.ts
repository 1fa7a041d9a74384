/*
 * Measures how layouts cope with size: the growth in time for team outlines, whether boxes of a
 * long chain coincide, and how many engine runs a graph causes while it arrives in steps.
 */
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { vi } from 'vitest'
import { arrangeGraph } from './arrange/arrange-graph'
import { loadLayoutEngine } from './engine/load'
import { arrangeOutline } from './outline/arrange'
import { LAYOUT_PRESETS } from './presets'
import { chain, graphOf, teams, tree } from './testing/graphs'

const FRAME = { width: 1280, height: 760 }

benchmark('Layouts of large graphs', async (row) => {
  const timeOfTeams = (count: number) => {
    // Teams of many sizes have the most heights to try.
    const { sized, edges } = graphOf(teams(count, (team) => (team * 7) % 60))
    return timeOf(() => arrangeOutline(sized, edges, { shape: 'rows', frame: FRAME }))
  }
  const half = await timeOfTeams(300)
  row('600 teams in rows, against 300', ratio(await timeOfTeams(600), half), '2×')

  const { nodes, edges } = graphOf(chain(10_000))
  for (const { id } of LAYOUT_PRESETS) {
    const placed = await arrangeGraph(nodes, edges, { preset: id })
    // Boxes at the same spot fall together in the set, so a size below 10,000 shows an overlap.
    const places = new Set(placed.map(({ position }) => `${position.x} ${position.y}`))
    row(`a chain of 10,000 boxes, places in "${id}"`, places.size, 10_000)
  }
})

benchmark('A graph that arrives in 50 steps', async (row) => {
  // The engine is loaded first, so that the spy sits on the started one that later runs share.
  const begun = vi.spyOn(await (await loadLayoutEngine()).load(), 'layout')
  const pairs = tree(150, 3)
  let latest = new AbortController()
  let last: Promise<unknown> = Promise.resolve()
  for (let step = 1; step <= 50; step += 1) {
    latest.abort()
    latest = new AbortController()
    const { nodes, edges } = graphOf(pairs.slice(0, step * 3))
    last = arrangeGraph(nodes, edges, { signal: latest.signal })
    // Arrangements given up on may reject, and nothing else handles that.
    last.catch(() => undefined)
  }
  await last
  const whileArriving = begun.mock.calls.length
  const { nodes, edges } = graphOf(pairs)
  await arrangeGraph(nodes, edges)
  // The count goes on from the steps, so the difference is what the whole graph alone took.
  row('engine runs, against those of the whole graph', whileArriving, begun.mock.calls.length - whileArriving)
})
