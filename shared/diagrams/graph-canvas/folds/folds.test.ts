/*
 * Checks folding on small graphs written as text: graph() turns a line such as `a-b b-c` into
 * nodes and edges, and the tests hand these to computeFolds and to the depth functions. The table
 * holds the awkward shapes, such as boxes reached two ways, lines that leave a folded branch, and
 * circles. After it come counts, levels, a very long chain and the area in which buttons are
 * drawn. No canvas is rendered, so a failure points at the calculation itself.
 */
import { expect, test } from 'vitest'
import { areaWithButtons } from './buttons-in-view'
import { computeFolds } from './compute-folds'
import { branchDepths, foldedForLevels, levelCountOf } from './depths'

/** `a-b` is a line that makes b hang from a, `a~b` one that only crosses over. */
function graph(text: string, order = '') {
  const edges = text.split(' ').map((id) => {
    const [source = '', target = ''] = id.split(/[-~]/)
    return { id, source, target, data: { across: id.includes('~') } }
  })
  // A Set keeps the order in which ids are first met, and that order matters: it decides which box
  // of a circle counts as its first.
  const ids = new Set([...order, ...edges.flatMap(({ source, target }) => [source, target])])
  return { nodes: [...ids].map((id) => ({ id })), edges, isStructural: (edge: { id: string }) => edge.id.includes('-') }
}

// Each row gives the lines, the folded boxes, the hidden boxes, those still shown as folded, and
// the lines drawn elsewhere. `c-b:ca` means that line c-b now runs from c to a, because b is
// hidden within a.
test.for([
  ['a branch goes with all below it', 'a-b b-c b-d', 'b', 'cd', 'b', ''],
  ['a box with another way to it stays', 'a-b c-b b-d', 'a', '', 'a', ''],
  ['it goes once both ways are folded', 'a-b c-b b-d', 'ac', 'bd', 'ac', 'c-b:ca'],
  ['a folded box in a folded branch is no button', 'a-b b-c c-d', 'ac', 'bcd', 'a', ''],
  ['a line out of the branch leads from the folded box', 'a-b b-c c~x a-x', 'b', 'c', 'b', 'c~x:bx'],
  ['a second such line is left out', 'a-b b-c b-d c~x d~x a-x', 'b', 'cd', 'b', 'c~x:bx'],
  ['a line back to the folded box is left out', 'a-b b-c c~b', 'b', 'c', 'b', ''],
  ['a circle folded whole keeps its first box', 'a-b b-c c-a', 'abc', 'bc', 'a', ''],
  ['also with a box that leads into it', 's-a a-b b-c c-a', 'sabc', 'abc', 's', ''],
  ['a branch below a circle doesn’t count as its start', 'x-y a-b b-a a-x', 'xab', 'yxb', 'a', ''],
  ['two circles keep one box each', 'a-b b-a c-d d-c', 'abcd', 'bd', 'ac', ''],
] as const)('%s', ([, lines, folded, hidden, left, moved]) => {
  const state = computeFolds({ ...graph(lines), folded: new Set(folded) })
  expect([...state.hiddenNodes].toSorted()).toEqual([...hidden].toSorted())
  // Not sorted, unlike the hidden boxes, so the order of the folded ones is checked too.
  expect([...state.folded]).toEqual([...left])
  expect([...state.reattached].map(([id, { source, target }]) => `${id}:${source}${target}`).join()).toBe(moved)
})

// d hangs from both b and c but counts once below a, which makes 3 and not 4.
test('each foldable box knows how many lie below it', () => {
  const { foldable, descendantCount } = computeFolds({ ...graph('a-b a-c b-d c-d'), folded: new Set() })
  expect([...foldable]).toEqual(['a', 'b', 'c'])
  expect(descendantCount).toEqual(new Map(Object.entries({ a: 3, b: 1, c: 1 })))
})

test('levels are counted from the starts, and on a circle from its first box', () => {
  const { nodes, edges } = graph('a-b b-c x-y y-x')
  const depths = branchDepths(nodes, edges)
  expect(depths).toEqual(new Map(Object.entries({ a: 0, b: 1, c: 2, x: 0, y: 1 })))
  expect(levelCountOf(depths)).toBe(3)
  // Two levels leave depths 0 and 1 in view, so b at depth 1 is folded to hide c, while a and x at
  // depth 0 stay open.
  expect(foldedForLevels(2, new Set(['a', 'b', 'x']), depths)).toEqual(['b'])
})

// Deep enough that a walk calling itself once per box could overflow the stack.
test('a chain of 10,000 boxes folds whole', () => {
  const ids = Array.from({ length: 10_000 }, (_, at) => `${at}`)
  const nodes = ids.map((id) => ({ id }))
  // `at` counts within the slice, so it is already the box before: target 1 gets source 0.
  const edges = ids.slice(1).map((target, at) => ({ id: `to ${target}`, source: `${at}`, target }))
  const { hiddenNodes, descendantCount } = computeFolds({ nodes, edges, folded: new Set(ids) })
  expect(hiddenNodes.size).toBe(9999)
  expect(descendantCount.get('0')).toBe(9999)
  expect(levelCountOf(branchDepths(nodes, edges))).toBe(10_000)
})

test('the area with buttons reaches beyond the view on each side, and stays while the view moves a little', () => {
  const areaAt = (x: number, y: number, zoom: number) =>
    areaWithButtons({ transform: [x, y, zoom], width: 800, height: 400 })
  // A shift of -100 and -50 at zoom 1 puts the view's corner at 100, 50 on the canvas, while the
  // area begins at -800, -400.
  expect(areaAt(-100, -50, 1)).toBe(JSON.stringify([-800, -400, 2400, 1200]))
  expect(areaAt(-300, -200, 1.02)).toBe(areaAt(-100, -50, 1))
  expect(areaAt(-900, -50, 1)).not.toBe(areaAt(-100, -50, 1))
  expect(areaAt(0, 0, 0.1)).toBe('')
})
