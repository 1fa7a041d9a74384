import { formatCount } from '@quendal/kit/format'
import { type DiagramNode, type DiagramSpec, defaultNodePosition } from '@quendal/rich-content/figures/diagram-spec'
import { Branches } from '../../graph-canvas/folds/branches'
import type { Size } from '../../layouts/graph'
import { wordsIn } from '../faces/words'
import { paperBox } from '../paper/drawing'
import { isReadable, readableLevels } from './readable-levels'

const sized = (people: readonly DiagramNode[]) =>
  people.map((node) => {
    const { width, height } = paperBox(node, false, undefined)
    return { id: node.id, width, height }
  })

/** With the number of people that another sheet shows. */
const withCount = (node: DiagramNode, below: number): DiagramNode => ({
  ...node,
  details: [wordsIn(node.details), `${formatCount(below)} below`].filter(Boolean).join(' · '),
})

/** Their places in the whole chart would count as places that somebody has chosen. */
const chartOf = (chart: DiagramSpec, people: readonly DiagramNode[]): DiagramSpec => ({
  ...chart,
  nodes: people.map((node, index) => ({ ...node, position: defaultNodePosition(index, chart.type) })),
})

/**
 * The charts that together show everybody, each readable on one sheet: first the upper levels, then the teams below them,
 * as many on a sheet as it can hold. Whoever reports to several bosses can stand on several sheets, and yet the team
 * below them comes once: `done` holds the teams that have a sheet.
 */
export function sheetsOf(chart: DiagramSpec, sheet: Size, done = new Set<string>()): readonly DiagramSpec[] {
  const { nodes, edges } = chart
  const { count, depths } = readableLevels(sized(nodes), edges, sheet)
  const branches = new Branches(nodes, edges)
  const isUpper = ({ id }: DiagramNode) => (depths.get(id) ?? 0) < count
  const teams = new Map(
    nodes.flatMap(({ id }) => {
      const isLowest = depths.get(id) === count - 1
      const team = isLowest ? [...branches.reachedFrom([id])].filter((one) => (depths.get(one) ?? 0) >= count) : []
      return team.length > 0 ? [[id, team] as const] : []
    }),
  )
  if (teams.size === 0) return [chart]
  const upper = nodes.filter(isUpper).map((node) => {
    const team = teams.get(node.id)
    return team ? withCount(node, team.length) : node
  })
  const peopleOf = (ids: ReadonlySet<string>) => nodes.filter(({ id }) => ids.has(id))
  const lower: ReadonlySet<string>[] = []
  for (const [boss, team] of teams) {
    const people = JSON.stringify([boss, ...team])
    if (done.has(people)) continue
    done.add(people)
    const last = lower.at(-1)
    const together = new Set([...(last ?? []), boss, ...team])
    if (last && isReadable(sized(peopleOf(together)), edges, sheet)) lower[lower.length - 1] = together
    else lower.push(new Set([boss, ...team]))
  }
  return [chartOf(chart, upper), ...lower.flatMap((ids) => sheetsOf(chartOf(chart, peopleOf(ids)), sheet, done))]
}
