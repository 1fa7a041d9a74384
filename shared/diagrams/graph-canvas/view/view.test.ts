/*
 * Checks how a graph's view is first chosen and then held as the graph changes. The first half
 * calls the functions of ./plan with a few hand-placed boxes and compares the numbers they answer.
 * The second half drives `OpeningView` through the harness made by `opened`, which feeds it
 * layouts, moves a fake clock and turns each answer into a word such as 'fit' or 'hold'. The order
 * of calls matters there, since the view remembers what came before.
 */
import { expect, test, vi } from 'vitest'
import { type AfterLayout, type Opening, OpeningView } from './opening-view'
import { firstViewPlan, holdAnchor, holdShift, type PlacedBox, topViewport } from './plan'

const BOX = { width: 200, height: 100 }
const PANE = { width: 1000, height: 600 }

const at = (id: string, x: number, y: number): PlacedBox => ({ id, x, y })
/**
 * Each word is taken apart by its characters, so 'ab' becomes a line from a to b, and ids have to
 * be single letters here.
 */
const links = (text: string) => text.split(' ').map(([source = '', target = '']) => ({ source, target }))

const TREE = [at('a', 900, 0), at('b', 0, 200), at('c', 1800, 200), at('d', 900, 2000)]
const TREE_LINKS = links('ab ac bd')

// The numbers after 'top' are x, y and width of the row that is shown first. In the third case a
// and b have no line coming in and differ by 1 in y, yet count as one row: 400 + 200 = 600 wide.
// With `topOnly` the whole breadth counts instead: 1800 + 200 = 2000.
test.for([
  ['fits at a readable size', [at('a', 0, 0), at('b', 500, 300)], [], false, 'fit'],
  ['opens with its start', TREE, TREE_LINKS, false, 'top 900 0 200'],
  ['opens with its first row', [at('a', 0, 0), at('b', 400, 1), at('c', 0, 3000)], links('ac'), false, 'top 0 0 600'],
  ['opens at its top', TREE, TREE_LINKS, true, 'top 0 0 2000'],
  ['is a circle, and opens with its topmost box', TREE, links('ab bc cd da'), false, 'top 900 0 200'],
] as const)('a graph that %s', ([, nodes, edges, topOnly, plan]) => {
  const view = firstViewPlan({ nodes, edges, box: BOX, pane: PANE, zoom: 0.85, topOnly })
  expect(view.kind === 'top' ? `top ${view.x} ${view.y} ${view.width}` : view.kind).toBe(plan)
})

test('a start at the top stands below the tools, in the middle of what hangs from it', () => {
  const graph = { x: 0, y: 0, width: 2000, height: 2100 }
  const row = { x: 900, y: 0, ...BOX }
  // The box's middle, 900 + 100, lands on the pane's middle at 500, hence x -500. Its top lands at
  // 82, which is 32 beneath the 50 passed in.
  expect(topViewport({ kind: 'top', ...row, zoom: 1, graph }, PANE, 50)).toEqual({ x: -500, y: 82, zoom: 1 })
})

test('a start at the left of a long graph leaves no room empty', () => {
  const graph = { x: 0, y: -1000, width: 3000, height: 2100 }
  const row = { x: 0, y: 0, ...BOX }
  // Centring the box would give x 400 and a blank strip, as the graph has nothing left of x 0. Its
  // edge is put at 12 instead.
  expect(topViewport({ kind: 'top', ...row, zoom: 1, graph }, PANE, 50)).toEqual({ x: 12, y: 285, zoom: 1 })
})

const graph = (nodes: readonly PlacedBox[], lines: string) => ({
  positions: new Map(nodes.map(({ id, x, y }) => [id, { x, y }])),
  edges: links(lines),
})

// The answer is b each time: the new c hangs from it, the lost c hung from it, and the new line
// leaves from it.
test.for([
  ['a new box', 'ab', 'ab bc', 'b'],
  ['a box that has gone', 'ab bc', 'ab', 'b'],
  ['a new line', 'ab', 'ab ba', 'b'],
] as const)('a person most likely looks at %s', ([, before, now, anchor]) => {
  const boxes = (lines: string) => [...new Set(lines.replace(' ', ''))].map((id) => at(id, 0, 0))
  expect(holdAnchor(graph(boxes(before), before), graph(boxes(now), now))).toBe(anchor)
})

test('the view follows most boxes, or else the one that is looked at', () => {
  const before = graph([at('a', 0, 0), at('b', 100, 0), at('c', 200, 0)], 'ab').positions
  const moved = graph([at('a', 50, 0), at('b', 150, 0), at('c', 0, 0)], 'ab').positions
  // a and b both moved by 50, which outvotes c with its -200.
  expect(holdShift(before, moved, 'c')).toEqual({ x: 50, y: 0 })
  const scattered = graph([at('a', 1, 0), at('b', 2, 0), at('c', 3, 7)], 'ab').positions
  // No two boxes share a shift here (1, -98 and -197 in x), so c decides: 3 - 200 = -197.
  expect(holdShift(before, scattered, 'c')).toEqual({ x: -197, y: 7 })
})

const FRAME = { w: 1000, h: 600, area: PANE }
const KEPT = { x: 10, y: 20, zoom: 1, paneW: 1000 }

/** A graph in a host that says how far it has arrived; the test moves the clock. */
function opened({ kept, fits = true }: { kept?: typeof KEPT; fits?: boolean } = {}) {
  let now = 0
  const view = new OpeningView(() => now)
  view.start(kept, fits)
  const fitted = () => view.requests.get().fitToken
  return {
    view,
    wait: (ms: number) => {
      now += ms
    },
    /** Answers what the canvas is asked to do: nothing, to fit, or to hold. */
    show(nodes: readonly PlacedBox[], opening?: Opening, more: Partial<AfterLayout> = {}) {
      // A token that differs after the layout means that the canvas was asked for a new view, so
      // it is read before and after.
      const before = fitted()
      const step = { runKey: '', foldsKey: '', opening, frame: FRAME, box: BOX, edges: [] as const, ...more }
      const graphKey = nodes.map(({ id }) => id).join()
      const suits = view.afterLayout({ ...step, graphKey, ...graph(nodes, '') })
      if (fitted() === before) return suits ? 'nothing' : 'drop'
      const plan = view.takePlan()
      return plan ? plan.kind : suits ? 'fit' : 'drop and fit'
    },
  }
}

const A = [at('a', 0, 0)]
const AB = [...A, at('b', 300, 0)]
const MOVED = [at('a', 40, 0), at('b', 340, 0), at('c', 0, 0)]

test('a graph that arrives is followed until the person moves the view', () => {
  const { view, show } = opened()
  const arriving = { settled: false }
  expect([show(A, arriving), show(AB, arriving)]).toEqual(['fit', 'fit'])
  view.moveStarts(true)
  expect([show([...AB, at('c', 0, 0)], arriving), show(AB, { settled: true })]).toEqual(['nothing', 'nothing'])
})

test('once it stands, changes hold still what was seen', () => {
  const { wait, show } = opened()
  expect(show(AB, { settled: true })).toBe('fit')
  wait(5000)
  expect(show(MOVED, { settled: true })).toBe('hold')
})

test('a graph that was framed once isn’t framed again by itself', () => {
  const { wait, show } = opened()
  show(AB, { settled: true, framing: 'once' })
  wait(5000)
  expect(show(AB, { settled: true, framing: 'once' }, { runKey: 'other' })).toBe('nothing')
  // The run key is the same as in the layout before. What lets this one fit is that `framing` is
  // no longer 'once'.
  expect(show(AB, { settled: true }, { runKey: 'other' })).toBe('fit')
})

test('a kept view stays as long as it shows the graph', () => {
  const { show } = opened({ kept: KEPT })
  expect([show(A, { settled: false }), show(AB, { settled: true })]).toEqual(['nothing', 'nothing'])
  // At x -9000 and zoom 1 the graph, 500 wide, ends at -8500, far outside the pane.
  expect(opened({ kept: { ...KEPT, x: -9000 } }).show(AB, { settled: true })).toBe('drop and fit')
  expect(opened({ kept: { ...KEPT, paneW: 400 } }).show(AB, { settled: true })).toBe('drop and fit')
})

test('what moves a kept view is undone, but not for ever', () => {
  const { view } = opened({ kept: KEPT })
  const again = vi.fn()
  view.requests.subscribe(again)
  for (let move = 0; move < 9; move += 1) expect(view.moveEnds(false, { x: 0, y: 0, zoom: 2 })).toBe(false)
  // Nine moves bring only three requests to restore, so a canvas that can't reach the kept view
  // isn't asked without end.
  expect(again).toHaveBeenCalledTimes(3)
  expect(view.moveEnds(true, KEPT)).toBe(true)
})

test('a kept view isn’t put back once it has moved with its graph, or was fitted', () => {
  const { view, wait, show } = opened({ kept: KEPT })
  show(AB, { settled: true })
  wait(5000)
  expect(show(MOVED, { settled: true })).toBe('hold')
  view.moveEnds(false, { x: -30, y: 20, zoom: 1 })
  view.refit({ kind: 'fit' })
  view.moveEnds(false, { x: 0, y: 0, zoom: 0.5 })
  expect(view.requests.get().restoreAgain).toBe(0)
})

test('a view that the host takes is kept, and no plan replaces it', () => {
  const { view } = opened()
  view.refit()
  view.takeView()
  // The fit that was asked for before is answered with a shift of nothing, so the host's view
  // stays put.
  expect(view.takePlan()).toEqual({ kind: 'hold', dx: 0, dy: 0 })
  expect([view.moveEnds(false, KEPT), view.moveEnds(false, KEPT)]).toEqual([true, false])
})
