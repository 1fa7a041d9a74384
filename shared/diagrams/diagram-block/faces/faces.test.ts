/*
 * Checks the pure parts behind the faces: the years and symbols of people, the way of a line among
 * boxes, and which lines keep a shared arrow head. No canvas is drawn; boxes and ends are plain
 * numbers. The cases for long lines start from one shared set of ends and boxes, and each
 * overrides just what it is about.
 */
import { Position } from '@xyflow/react'
import { expect, test } from 'vitest'
import { BoxGrid } from '../../graph-canvas/lines/box-grid'
import { pathPoints } from '../../graph-canvas/lines/path-points'
import { asideLines, backEdgeArrowRule } from './aside-lines'
import { routedLine } from './line-shape'
import { lifeYears, symbolOf } from './person'

// Years come as numbers or as texts, and the first row mixes both.
test.for([
  [{ birthYear: 1902, deathYear: '1980' }, '1902–1980'],
  [{ birthYear: 1902 }, 'b. 1902'],
  [{ deathYear: 1980 }, 'd. 1980'],
  [{}, ''],
] as const)('%o lived %s', ([years, text]) => {
  expect(lifeYears(years)).toBe(text)
})

test('whose sex is unknown stands on a corner', () => {
  expect([undefined, 'unknown', 'Female', 'male', 'other'].map(symbolOf)).toEqual([
    'unknown',
    'unknown',
    'female',
    'male',
    'male',
  ])
})

/**
 * These are the middles of the facing sides of `source` and `target`. They lie about 600 apart,
 * more than LONG, so a curve between them is sent to detourRoute even when nothing is in its way.
 */
const ends = {
  sourceX: 0,
  sourceY: 100,
  sourcePosition: Position.Right,
  targetX: 600,
  targetY: 110,
  targetPosition: Position.Left,
}
const source = { x: -100, y: 80, width: 100, height: 40 }
const target = { x: 600, y: 90, width: 100, height: 40 }
/**
 * It covers y from 60 to 160, and the plain line runs from 100 to 110, right through it.
 */
const between = { x: 250, y: 60, width: 100, height: 100 }

test('a long line goes round a box in its way, and a line that leads back over the tops', () => {
  const request = { ends, shape: 'bezier', source, target, othersIn: () => [between] }
  const clear = routedLine({ ...request, othersIn: () => [] })
  const round = routedLine(request)
  expect(round.path).not.toBe(clear.path)
  // The label lies on the detour, so its height tells that the line went above or below the box.
  expect(round.y < 60 || round.y > 160).toBe(true)
  // A couple's line joins the middles of the symbols: y is 80 + 80 / 2 = 120, from PERSON_SYMBOL
  // and not from the box's height of 40. It also ignores the box between.
  expect(routedLine({ ...request, relationship: 'marriage' }).path).toMatch(/^M ?-50,120\s?L ?650,130$/)
  // The target now stands straight below the source, across the flow, so the line leaves from the
  // middle of the bottom side: -100 + 50 = -50 and 80 + 40 = 120.
  const below = { ...source, y: 300 }
  expect(routedLine({ ...request, target: below, othersIn: () => [] }).path).toMatch(/^M-50,120/)
  // `ends` still describe the forward line. The start at 650, the middle of the box from 600 to
  // 700, shows that they were replaced.
  const back = routedLine({ ...request, source: target, target: source, othersIn: () => [] })
  expect([back.isAside, back.path.startsWith('M650')]).toEqual([true, true])
})

test('a short line goes round a box that it would pass beneath, and stays a curve beside one', () => {
  const pathBeside = (y: number, targetY: number) => {
    const grid = new BoxGrid([{ x: 80, y, width: 80, height: 40 }])
    const short = { ...ends, sourceX: 0, sourceY: 0, targetX: 240, targetY }
    const request = { ends: short, shape: undefined, source: undefined, target: undefined }
    return routedLine({ ...request, othersIn: (area) => grid.within(area) }).path
  }
  // The line stays between y 0 and 20. A box that begins at 25 is close but not touched, so the
  // curve remains.
  for (const y of [25, 300]) expect(pathBeside(y, 20)).toContain('C')
  // With 0 the line is level and its own area would have no height; OWN_ROOM is what lets the box
  // be found.
  for (const targetY of [0, 20]) {
    const round = pathPoints(pathBeside(-10, targetY))
    expect(round.filter(({ x, y }) => x > 80 && x < 160 && y > -10 && y < 30)).toEqual([])
    expect(Math.min(...round.map(({ y }) => y))).toBeLessThan(-10)
  }
})

test('only lines that lead forward share a head', () => {
  const node = (id: string, x: number) => ({
    id,
    position: { x, y: 0 },
    data: {},
    sourcePosition: Position.Right,
    measured: { width: 100, height: 40 },
  })
  const edges = [
    { id: 'on', source: 'a', target: 'b' },
    { id: 'back', source: 'b', target: 'a' },
    { id: 'plain', source: 'a', target: 'b', data: { marker: 'none' } },
  ]
  const rule = backEdgeArrowRule(asideLines([node('a', 0), node('b', 300)], edges))
  // `on` keeps its head. `back` runs against the flow, and `plain` asks for no marker.
  expect(edges.map(rule)).toEqual([undefined, 'none', 'none'])
})
