import type { Size } from '@quendal/diagrams/layouts/graph'
import { DEFAULT_NODE_SIZE } from '@quendal/diagrams/layouts/node-facts'
import type { Node } from '@xyflow/react'
import { nameChipSize, uniformChipSize } from '../names/chip-size'
import { chooseDensityForView } from '../names/choose-density'
import type { NodeDensity } from '../names/density'
import { type MeasuredFrame, usableSize } from '../view/frame'

/** How large boxes are, and how they are named. */
export interface BoxFacts {
  /** As the canvas has last measured each box. */
  readonly measured: ReadonlyMap<string, Size>
  sizeOf?(node: Node): Size | undefined
  nameOf?(node: Node): string | undefined
}

const cardSize = (node: Node, { measured, sizeOf }: BoxFacts): Size =>
  sizeOf?.(node) ??
  measured.get(node.id) ?? {
    width: node.measured?.width ?? node.width ?? DEFAULT_NODE_SIZE.width,
    height: node.measured?.height ?? node.height ?? DEFAULT_NODE_SIZE.height,
  }

/** Whether the box's size is known, from wherever. */
export const isSized = (node: Node, measured: BoxFacts['measured'], sizeOf: BoxFacts['sizeOf']): boolean =>
  measured.has(node.id) || (node.measured ?? node).width !== undefined || Boolean(sizeOf?.(node))

/** The size in the middle of all, by area. */
export function medianCard(nodes: readonly Node[], facts: BoxFacts): Size {
  const areaOf = ({ width, height }: Size) => width * height
  const sizes = nodes.map((node) => cardSize(node, facts)).toSorted((one, other) => areaOf(one) - areaOf(other))
  return sizes[Math.floor(sizes.length / 2)] ?? DEFAULT_NODE_SIZE
}

export const namesOf = (nodes: readonly Node[], { nameOf }: BoxFacts): readonly string[] =>
  nodes.flatMap((node) => nameOf?.(node)?.trim() || [])

export function automaticDensity(names: readonly string[], card: Size, frame: MeasuredFrame | undefined): NodeDensity {
  // Where nobody knows how large the view is, a name must be readable in its card as it stands.
  if (!frame) return chooseDensityForView({ names, card, viewport: card, fitZoom: 1 })
  return chooseDensityForView({ names, card, viewport: usableSize(frame) })
}

/** The sizes that layouts count with, in that density. */
export interface Sizing {
  /** The size of a typical box. */
  typical(): Size
  sizeOf(node: Node): Size
  /** The size that the box is given; nothing where it keeps its own. */
  chipOf(node: Node): Size | undefined
}

export function sizingFor(nodes: readonly Node[], density: NodeDensity, uniform: boolean, facts: BoxFacts): Sizing {
  const chip = density === 'names' && uniform ? uniformChipSize(namesOf(nodes, facts)) : undefined
  const chipOf = (node: Node) => {
    const name = density === 'names' ? facts.nameOf?.(node)?.trim() : undefined
    return name ? (chip ?? nameChipSize(name)) : undefined
  }
  return {
    typical: () => chip ?? medianCard(nodes, facts),
    chipOf,
    sizeOf: (node) => chipOf(node) ?? cardSize(node, facts),
  }
}
