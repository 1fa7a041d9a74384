import { READABLE_ZOOM as LEAST_READABLE_ZOOM } from '@quendal/rich-content/canvas/fit'
import type { Link, Point, Positions, Size, SizedNode } from '../graph'
import { childLists, linksWithin } from '../links'
import { CLEARLY_BETTER, fitZoom, largest, ORG_CHART_CARD, packGrid, placedBounds } from '../measures'

const { gapX, gapY, stackThreshold, stackGapY, stackTrunkGap } = ORG_CHART_CARD

/** Between the teams of two bosses: the people of one team stand closer to each other. */
const TEAM_GAP = 72
/** The cards of a stack keep so far from the line that comes from their boss. */
const TRUNK_ROOM = stackTrunkGap / 2
/** The tries for a chart that is too wide to read: how many people may hang below one boss. */
const HANGING = [3, 5, 8, 13, 21, 34]

/**
 * An org chart from the top down: each level of people in a row, and each team right below its boss. A large team that
 * leads nobody stands in a stack, on both sides of the line that comes from its boss. Where the chart would be too wide to
 * read, its smaller branches hang below each other like the files of a folder.
 */
export function placePeople(nodes: readonly SizedNode[], edges: readonly Link[], frame: Size): Positions {
  const hierarchy = hierarchyOf(nodes, edges)
  const zoomOf = (positions: Positions) => {
    const { width, height } = placedBounds(positions, nodes)
    return fitZoom(width, height, frame)
  }
  let best = placeLevels(hierarchy, 0, frame)
  for (const most of HANGING) {
    if (zoomOf(best) >= LEAST_READABLE_ZOOM) break
    const other = placeLevels(hierarchy, most, frame)
    if (zoomOf(other) > zoomOf(best) * CLEARLY_BETTER) best = other
  }
  return best
}

/** The same from the bottom up. */
export function placePeopleUpwards(nodes: readonly SizedNode[], edges: readonly Link[], frame: Size): Positions {
  const heights = new Map(nodes.map(({ id, height }) => [id, height]))
  return new Map(
    [...placePeople(nodes, edges, frame)].map(([id, { x, y }]) => [id, { x, y: -y - (heights.get(id) ?? 0) }]),
  )
}

/** People whose places are known but for where the middle of their boss is. */
interface Branch {
  /** How far they reach to both sides of that middle. */
  readonly left: number
  readonly right: number
  /** Answers where they end. */
  place(middle: number, top: number): number
}

/** A branch hangs if no more people than that are below its boss. */
function placeLevels({ roots, teams, levels, countBelow }: Hierarchy, mostHanging: number, frame: Size): Positions {
  const rows: number[] = []
  let nextRow = 0
  for (const level of levels) {
    rows.push(nextRow)
    nextRow += largest(level.map(({ height }) => height)) + gapY
  }
  const places = new Map<string, Point>()
  const teamOf = ({ id }: SizedNode) => teams.get(id) ?? []

  function branchBelow(boss: SizedNode, level: number): Branch {
    const team = teamOf(boss)
    const leadsNobody = team.every(({ id }) => !teams.has(id))
    if (leadsNobody && team.length >= stackThreshold) return stack(team)
    return (countBelow.get(boss.id) ?? 0) <= mostHanging ? hanging(team) : row(team, level + 1)
  }

  /** Side by side, with the middle between the first and the last one below their boss. */
  function row(people: readonly SizedNode[], level: number): Branch {
    const branches = people.map((person) => {
      const half = person.width / 2
      const below = branchBelow(person, level)
      return { person, half, below, left: Math.min(-half, below.left), right: Math.max(half, below.right) }
    })
    const middles: number[] = []
    for (const [index, { person, left, half }] of branches.entries()) {
      const before = branches[index - 1]
      const gap = before && (teams.has(before.person.id) || teams.has(person.id)) ? TEAM_GAP : gapX
      const clear = before ? Math.max(before.right - left, before.half + half) + gap : 0
      middles.push((middles.at(-1) ?? 0) + clear)
    }
    const shift = (middles.at(-1) ?? 0) / 2
    return {
      left: (branches[0]?.left ?? 0) - shift,
      right: (branches.at(-1)?.right ?? 0) + shift,
      place(middle) {
        const top = rows[level] ?? 0
        const ends = branches.map(({ person, half, below }, index) => {
          const at = middle - shift + (middles[index] ?? 0)
          places.set(person.id, { x: at - half, y: top })
          return below.place(at, rows[level + 1] ?? top)
        })
        return largest(ends, top)
      },
    }
  }

  /** Below each other, right of the line, with each one's own team further to the right. */
  function hanging(people: readonly SizedNode[]): Branch {
    const branches = people.map((person) => ({ person, half: person.width / 2, below: hanging(teamOf(person)) }))
    return {
      left: 0,
      right: largest(
        branches.map(({ half, below }) => TRUNK_ROOM + half + Math.max(half, below.right)),
        0,
      ),
      place(middle, top) {
        let next = top
        for (const { person, half, below } of branches) {
          places.set(person.id, { x: middle + TRUNK_ROOM, y: next })
          next = below.place(middle + TRUNK_ROOM + half, next + person.height + stackGapY)
        }
        return next
      },
    }
  }

  /** In two columns, with the line between them. */
  function stack(people: readonly SizedNode[]): Branch {
    const reach = TRUNK_ROOM + largest(people.map(({ width }) => width))
    return {
      left: -reach,
      right: reach,
      place(middle, top) {
        let next = top
        for (let index = 0; index < people.length; index += 2) {
          const [first, second] = people.slice(index, index + 2)
          if (first) places.set(first.id, { x: middle - TRUNK_ROOM - first.width, y: next })
          if (second) places.set(second.id, { x: middle + TRUNK_ROOM, y: next })
          next += Math.max(first?.height ?? 0, second?.height ?? 0) + stackGapY
        }
        return next
      },
    }
  }

  const leaders = roots.filter(({ id }) => teams.has(id))
  const chart = row(leaders, 0)
  const end = chart.place(0, 0)
  // Beside them may be people without a boss and a team.
  const width = Math.max(frame.width, chart.right - chart.left)
  const alone = packGrid(
    roots.filter(({ id }) => !teams.has(id)),
    { beside: false, offset: leaders.length > 0 ? end + gapY : 0, frame: { width, height: frame.height } },
  )
  for (const [id, { x, y }] of alone) places.set(id, { x: x + chart.left, y })
  return places
}

interface Hierarchy {
  readonly roots: readonly SizedNode[]
  /** The people right below each boss. */
  readonly teams: ReadonlyMap<string, readonly SizedNode[]>
  readonly levels: readonly (readonly SizedNode[])[]
  /** How many people each boss leads, through others too. */
  readonly countBelow: ReadonlyMap<string, number>
}

/** Who has several bosses stands below the first one. */
function hierarchyOf(nodes: readonly SizedNode[], edges: readonly Link[]): Hierarchy {
  const people = new Map(nodes.map((node) => [node.id, node]))
  const bosses = new Map<string, string>()
  for (const { source, target } of linksWithin([...people.keys()], edges)) {
    if (!bosses.has(target)) bosses.set(target, source)
  }
  const children = childLists([...bosses].map(([target, source]) => ({ source, target })))
  const teams = new Map<string, readonly SizedNode[]>()
  const levels: SizedNode[][] = []
  const met = new Set<string>()
  function follow(root: SizedNode): void {
    met.add(root.id)
    let level = [root]
    for (let depth = 0; level.length > 0; depth += 1) {
      levels[depth] = [...(levels[depth] ?? []), ...level]
      const next: SizedNode[] = []
      for (const { id } of level) {
        const team = (children.get(id) ?? []).flatMap((child) => (met.has(child) ? [] : (people.get(child) ?? [])))
        for (const member of team) met.add(member.id)
        if (team.length > 0) teams.set(id, team)
        next.push(...team)
      }
      level = next
    }
  }
  const roots = nodes.filter(({ id }) => !bosses.has(id))
  for (const root of roots) follow(root)
  // Where people lead each other in a circle, nobody is at the top.
  for (const node of nodes) {
    if (met.has(node.id)) continue
    roots.push(node)
    follow(node)
  }
  const countBelow = new Map<string, number>()
  for (const { id } of levels.flat().reverse()) {
    const team = teams.get(id) ?? []
    countBelow.set(
      id,
      team.reduce((count, member) => count + 1 + (countBelow.get(member.id) ?? 0), 0),
    )
  }
  return { roots, teams, levels, countBelow }
}
