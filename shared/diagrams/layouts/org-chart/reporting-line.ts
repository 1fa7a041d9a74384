import type { Side } from '../diagram-layout'
import type { Box, Point } from '../graph'
import { ORG_CHART_CARD } from '../measures'

/** A card that is about so far from its boss's middle is one of a stack, and stands beside the line that comes from there. */
const STACK_DISTANCE = ORG_CHART_CARD.stackTrunkGap / 2
const NEARLY = 8
/** How far before a card the line turns towards it. */
const TURN = ORG_CHART_CARD.gapY / 2

const flippedPoint = ({ x, y }: Point): Point => ({ x, y: -y })
const flippedBox = (box: Box): Box => ({ ...box, y: -box.y - box.height })
const turnedPoint = ({ x, y }: Point): Point => ({ x: y, y: x })
const turnedBox = ({ x, y, width, height }: Box): Box => ({ x: y, y: x, width: height, height: width })

/**
 * The corners of the line from a boss to a person who stands further along the chart. All lines of a team begin as one.
 * Nothing for a person who stands beside the boss, or before.
 */
export function reportingLine(flowSide: Side, boss: Box, person: Box): readonly Point[] | undefined {
  switch (flowSide) {
    case 'bottom':
      return lineDown(boss, person)
    case 'top':
      return lineDown(flippedBox(boss), flippedBox(person))?.map(flippedPoint)
    case 'right':
      return lineAcross(turnedBox(boss), turnedBox(person))?.map(turnedPoint)
    case 'left':
      return lineAcross(flippedBox(turnedBox(boss)), flippedBox(turnedBox(person)))
        ?.map(flippedPoint)
        .map(turnedPoint)
  }
}

function lineDown(boss: Box, person: Box): readonly Point[] | undefined {
  const middle = boss.x + boss.width / 2
  const distance = Math.max(person.x - middle, middle - person.x - person.width)
  if (person.y < boss.y + boss.height || Math.abs(distance - STACK_DISTANCE) > NEARLY) return lineAcross(boss, person)
  const y = person.y + person.height / 2
  return [
    { x: middle, y: boss.y + boss.height },
    { x: middle, y },
    { x: person.x > middle ? person.x : person.x + person.width, y },
  ]
}

/** With one turn towards the person's card and one into it, or straight. */
function lineAcross(boss: Box, person: Box): readonly Point[] | undefined {
  const from = { x: boss.x + boss.width / 2, y: boss.y + boss.height }
  const to = { x: person.x + person.width / 2, y: person.y }
  if (to.y <= from.y) return undefined
  if (Math.abs(to.x - from.x) < 1) return [from, to]
  const y = Math.max((from.y + to.y) / 2, to.y - TURN)
  return [from, { x: from.x, y }, { x: to.x, y }, to]
}
