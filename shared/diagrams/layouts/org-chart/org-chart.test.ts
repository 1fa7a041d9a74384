/*
 * Lays out sample charts downwards and upwards through `layoutDiagram`, then draws each person's
 * line with `reportingLine` from the finished places. No two cards may overlap, and no line may
 * cross a third card. A second test gives a frame as well and checks that a wide chart gets
 * narrower.
 */
import { expect, test } from 'vitest'
import { passesThrough } from '../../graph-canvas/lines/path-points'
import { layoutDiagram, type Side } from '../diagram-layout'
import { roundedPolylinePath } from '../routes'
import { chain, graphOf, overlapping, placesOf, teams, tree } from '../testing/graphs'
import { reportingLine } from './reporting-line'

const CARD = { width: 240, height: 92 }

/**
 * In the chart of 60, the formula spreads b5 to b59 over the bosses b1 to b23, two or three people
 * each: person 0 gives `b1>b5`, person 54 gives `b23>b59`.
 */
const CHARTS = {
  'a large team': tree(13, 12),
  'five teams': teams(5, 3),
  'large teams': teams(4, (team) => 5 + team),
  '60 people in five levels': [
    ...tree(5, 4),
    ...Array.from({ length: 55 }, (_, person) => `b${1 + Math.floor((person * 5) / 12)}>b${person + 5}`),
  ],
  'a chain of bosses': chain(12),
  'somebody with two bosses': ['root>a', 'root>b', 'a>c', 'b>c', 'a>d', 'b>e'],
  'a circle': ['a>b', 'b>c', 'c>a'],
}

test.for(
  Object.entries(CHARTS).flatMap(([name, chart]) => [['TB', name, chart] as const, ['BT', name, chart] as const]),
)('laid out %s, no line of %s runs beneath somebody else', async ([direction, , chart]) => {
  const { nodes, edges, sized } = graphOf(chart)
  const places = placesOf(await layoutDiagram(nodes, edges, { type: 'orgchart', direction }))
  expect(overlapping(places, sized)).toEqual([])
  const cardOf = (id: string) => ({ id, ...CARD, x: 0, y: 0, ...places.get(id) })
  const side: Side = direction === 'TB' ? 'bottom' : 'top'
  // Later entries of a Map replace earlier ones, so the reversed order leaves the first boss, as
  // the layout does: c, led by a and b, is checked against a.
  const bosses = new Map(edges.toReversed().map(({ source, target }) => [target, source]))
  for (const [person, boss] of bosses) {
    const corners = reportingLine(side, cardOf(boss), cardOf(person))
    // Only in a circle somebody leads a person who stands above.
    if (!corners) expect(chart).toContain('c>a')
    const others = [...places.keys()].filter((id) => id !== boss && id !== person).map(cardOf)
    // The pair is on both sides only so that a failure names whose line it was.
    expect([boss, person, passesThrough(roundedPolylinePath(corners ?? []), others)]).toEqual([boss, person, false])
  }
})

test('a wide chart hangs its teams, until it can be read or no more helps', async () => {
  const { nodes, edges, sized } = graphOf(teams(5, 3))
  const frame = { width: 1280, height: 760 }
  const widthOf = async (direction: string) => {
    const places = placesOf(await layoutDiagram(nodes, edges, { type: 'orgchart', direction, frame }))
    const lefts = [...places.values()].map(({ x }) => x)
    // `x` is a card's left edge, so one card's width is added for the rightmost.
    return Math.max(...lefts) - Math.min(...lefts) + (sized[0]?.width ?? 0)
  }
  // Fifteen people side by side would be more than 4,000 wide.
  expect(await widthOf('TB')).toBeLessThan(2400)
})
