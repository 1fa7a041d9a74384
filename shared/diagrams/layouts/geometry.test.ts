/*
 * Checks the small calculations that layouts share: places within groups, comparing and merging of
 * nodes, zooms, roots, grids and thinning out. The cases are independent of each other and compare
 * results with numbers worked out by hand.
 */
import { expect, test } from 'vitest'
import type { GraphNode } from './graph'
import { fitZoom, packGrid, spreadEvenly } from './measures'
import { absolutePosition, groupsFirst, mergeCanvasNodes, nodesById, sameValue } from './node-facts'
import { linksOf, sized } from './testing/graphs'
import { firstRoot, horizontalFit, isOneColumnFrame, needsReadableOpening, rootIds } from './viewports'

const node = (id: string, parentId?: string, type?: string): GraphNode => ({
  id,
  parentId,
  type,
  position: { x: 1, y: 2 },
})

test('places add up through all groups, and a circle of groups has an end', () => {
  const nodes = nodesById([node('outer'), node('inner', 'outer'), node('a', 'inner'), node('x', 'y'), node('y', 'x')])
  const placeOf = (id: string) => absolutePosition(nodes.get(id) ?? node(id), nodes)
  // Three boxes deep, each at 1, 2 in its parent, makes 3, 6.
  expect(placeOf('a')).toEqual({ x: 3, y: 6 })
  // The groups x and y lie in each other, and each is counted once.
  expect(placeOf('x')).toEqual({ x: 2, y: 4 })
  expect(placeOf('gone')).toEqual({ x: 1, y: 2 })
})

test('each group comes after the one it lies in, and before all other boxes', () => {
  const nodes = [node('a', 'inner'), node('inner', 'outer', 'group'), node('b'), node('outer', undefined, 'group')]
  expect(groupsFirst(nodes).map(({ id }) => id)).toEqual(['outer', 'inner', 'a', 'b'])
  const flat = [node('a'), node('b')]
  // Without groups the very same array comes back, not a copy.
  expect(groupsFirst(flat)).toBe(flat)
})

test.for([
  [{ a: 1, b: undefined }, { a: 1 }, true],
  [{ a: undefined }, { b: undefined }, true],
  [{ a: [1, { b: 2 }] }, { a: [1, { b: 2 }] }, true],
  [[], {}, false],
  [null, {}, false],
  [new Date(1), new Date(2), false],
  [Number.NaN, Number.NaN, true],
  [{ toString: 1 }, { other: 1 }, false],
] as const)('%o and %o are the same: %s', ([one, other, same]) => {
  expect(sameValue(one, other)).toBe(same)
})

test('a box that has not changed stays the same object, and a new one stays selected', () => {
  const before = [
    { ...node('a'), selected: true },
    { ...node('b'), selected: true },
  ]
  const [same, changed, added] = mergeCanvasNodes(before, [node('a'), node('b', 'c'), node('d')])
  // Compared by identity: an equal but new object would fail here.
  expect(same).toBe(before[0])
  expect(changed).toEqual({ ...node('b', 'c'), selected: true })
  expect(added).toEqual(node('d'))
})

// At zoom 0.85 the row is 850 wide, which leaves 75 on each side of 1,000. In 850 it shrinks to
// 826 to keep margins of 12. In 800 that would be too small to read, so it stays at 0.85 and
// starts at 12.
test.for([
  [1000, { zoom: 0.85, x: 75 }],
  [900, { zoom: 0.85, x: 25 }],
  [850, { zoom: 0.826, x: 12 }],
  [800, { zoom: 0.85, x: 12 }],
] as const)('a row 1,000 wide in a frame of %i', ([frameWidth, fit]) => {
  const { zoom, x } = horizontalFit(0, 1000, frameWidth)
  expect({ zoom, x }).toEqual({ zoom: expect.closeTo(fit.zoom, 5), x: expect.closeTo(fit.x, 5) })
})

test('roots are what no line enters, also where a hidden box has a stand-in', () => {
  const nodes = [
    { id: 'a', x: 5, y: 0 },
    { id: 'b', x: 0, y: 0 },
    { id: 'c', x: 0, y: 9 },
  ]
  expect(rootIds(nodes, linksOf('a>a'))).toEqual([])
  // Box b has no lines at all and is still a root; the line to an unlisted box changes nothing.
  expect(rootIds(nodes, linksOf('a>c a>gone'))).toEqual(['a', 'b'])
  expect(rootIds(nodes, linksOf('a>hidden'), new Map([['hidden', 'b']]))).toEqual(['a', 'c'])
  // Both a and b are roots at the same height, and b stands further left.
  expect(firstRoot(nodes, linksOf('a>c'))?.id).toBe('b')
  expect(firstRoot(nodes, [])).toBeUndefined()
})

test('a frame tells how much is read in it', () => {
  expect(isOneColumnFrame(486, 240)).toBe(true)
  expect(isOneColumnFrame(487, 240)).toBe(false)
  expect(isOneColumnFrame(0, 240)).toBe(false)
  // The width fits at 840 / 1000 = 0.84, just below the readable 0.85.
  expect(needsReadableOpening({ width: 1000, height: 100 }, { width: 840, height: 500 })).toBe(true)
  expect(needsReadableOpening({ width: 1000, height: 100 }, { width: 0, height: 500 })).toBe(false)
  // Sizes below 1 count as 1, so an empty area gives min(500, 400) and no division by zero.
  expect(fitZoom(0, 0, { width: 500, height: 400 })).toBe(400)
})

test('a grid of one box has one column, and a grid stands beside or below the rest', () => {
  const frame = { width: 1000, height: 1000 }
  expect([...packGrid(sized(['a']), { beside: true, offset: 50, frame })]).toEqual([['a', { x: 50, y: 0 }]])
  // Rows are 128 apart, a box height of 92 and the gap of 36, and the first starts at the offset.
  const below = packGrid(sized(['a', 'b', 'c', 'd']), { beside: false, offset: 50, frame })
  expect([...below.values()]).toEqual([
    { x: 0, y: 50 },
    { x: 0, y: 178 },
    { x: 0, y: 306 },
    { x: 0, y: 434 },
  ])
})

test('values are thinned out evenly, with the first and the last', () => {
  // The step is (9 - 1) / (3 - 1) = 4, which picks the places 0, 4 and 8.
  expect(spreadEvenly([0, 1, 2, 3, 4, 5, 6, 7, 8], 3)).toEqual([0, 4, 8])
  expect(spreadEvenly([1, 2], 3)).toEqual([1, 2])
})
