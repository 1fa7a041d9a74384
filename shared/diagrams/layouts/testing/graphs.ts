// Small graphs for tests and benchmarks, written as "a>b a>c".
import type { GraphEdge, GraphNode, Link, Positions, SizedNode } from '../graph'

export const linksOf = (text: string): GraphEdge[] =>
  text.split(' ').flatMap((pair, index) => {
    const [source, target] = pair.split('>')
    return source && target ? [{ id: `e${index}`, source, target }] : []
  })

const idsOf = (text: string): string[] => [...new Set(text.split(/[ >]/))].filter(Boolean)

export const sized = (ids: readonly string[]): SizedNode[] => ids.map((id) => ({ id, width: 240, height: 92 }))

export const boxesOf = (ids: readonly string[]): GraphNode[] => ids.map((id) => ({ id, position: { x: 0, y: 0 } }))

/** Each box leads to the next one. */
export const chain = (count: number): string[] =>
  Array.from({ length: count - 1 }, (_, index) => `b${index}>b${index + 1}`)

/** Each box has so many below it. */
export const tree = (count: number, children: number): string[] =>
  Array.from({ length: count - 1 }, (_, index) => `b${Math.floor(index / children)}>b${index + 1}`)

/** One root with so many teams, each of a head and its people. */
export const teams = (count: number, people: number | ((team: number) => number)): string[] =>
  Array.from({ length: count }, (_, team) => [
    `root>t${team}`,
    ...Array.from(
      { length: typeof people === 'number' ? people : people(team) },
      (_, person) => `t${team}>t${team}p${person}`,
    ),
  ]).flat()

export const graphOf = (pairs: string | readonly string[]) => {
  const text = typeof pairs === 'string' ? pairs : pairs.join(' ')
  const ids = idsOf(text)
  return { ids, nodes: boxesOf(ids), sized: sized(ids), edges: linksOf(text) }
}

export const placesOf = (nodes: readonly GraphNode[]): Positions =>
  new Map(nodes.map(({ id, position }) => [id, position]))

/** The ids from left to right, or from top to bottom. */
export const inOrder = (positions: Positions, axis: 'x' | 'y'): string[] =>
  [...positions].toSorted(([, one], [, other]) => one[axis] - other[axis]).map(([id]) => id)

/** The boxes that lie on another one. */
export function overlapping(positions: Positions, nodes: readonly SizedNode[]): string[] {
  const sizes = new Map(nodes.map((node) => [node.id, node]))
  const placed = [...positions].map(([id, place]) => ({ id, ...place, width: 0, height: 0, ...sizes.get(id) }))
  const sorted = placed.toSorted((one, other) => one.x - other.x)
  return sorted.flatMap((one, index) => {
    for (const other of sorted.slice(index + 1)) {
      if (other.x >= one.x + one.width) return []
      if (one.y < other.y + other.height && other.y < one.y + one.height) return [`${one.id} on ${other.id}`]
    }
    return []
  })
}

export const reversed = (links: readonly Link[]): Link[] =>
  links.map(({ source, target }) => ({ source: target, target: source }))
