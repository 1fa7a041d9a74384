// Where the boxes of a map stand, and how large they are.
import { wrapWords } from '../diagram-block/paper/wrap-words'
import { layoutDiagram } from '../layouts/diagram-layout'
import type { Box, GraphNode, Size } from '../layouts/graph'
import { boundsOf } from '../layouts/measures'
import type { MapNode, MapParts } from './map-parts'

export const FONTS = {
  label: { size: 14, line: 18 },
  small: { size: 12, line: 15 },
} as const

/** Smaller letters can't be read. */
const LEAST_FONT = 11
const LEAST_SCALE = LEAST_FONT / FONTS.small.size

const PADDING = 12
const MARGIN = 16
const WIDEST = 230
const NARROWEST = 120
/** A little more than most letters take, so that the words never touch the border. */
const LETTER = 0.58

export interface PlacedMapNode extends Box {
  readonly node: MapNode
  readonly label: readonly string[]
  readonly description: readonly string[]
  readonly details: readonly string[]
}

export interface MapLayout extends Size {
  readonly nodes: readonly PlacedMapNode[]
  /** How wide it has to be shown to be read, where it is wider than was asked for. */
  readonly fallbackWidth?: number
}

const widthOf = (text: string, { size }: { readonly size: number }) => [...text].length * size * LETTER

function sized(node: MapNode): Omit<PlacedMapNode, 'x' | 'y'> {
  const texts = [
    widthOf(node.label, FONTS.label),
    ...[node.description, ...(node.details ?? '').split('\n')].map((text) => widthOf(text ?? '', FONTS.small)),
  ]
  const width = Math.round(Math.min(WIDEST, Math.max(NARROWEST, ...texts.map((text) => text + 2 * PADDING))))
  const linesOf = (text: string | undefined, font: { readonly size: number }) =>
    wrapWords(text ?? '', width - 2 * PADDING, font.size)
  const label = linesOf(node.label, FONTS.label)
  const description = linesOf(node.description, FONTS.small)
  const details = linesOf(node.details, FONTS.small)
  const height =
    2 * PADDING +
    label.length * FONTS.label.line +
    (description.length + details.length) * FONTS.small.line +
    (details.length > 0 ? PADDING / 2 : 0)
  return { node, label, description, details, width, height }
}

async function arranged(parts: MapParts, boxes: readonly Omit<PlacedMapNode, 'x' | 'y'>[], core: string | undefined) {
  const nodes = boxes.map(({ node, width, height }): GraphNode => {
    return { id: node.id, position: { x: 0, y: 0 }, width, height }
  })
  const { links, direction, diagramType: type, mainPath } = parts
  const placed = await layoutDiagram(nodes, links, { direction, type, mainPath, core })
  const bounds = boundsOf(placed.map(({ position, width = 0, height = 0 }) => ({ ...position, width, height })))
  return {
    width: Math.ceil(bounds.width + 2 * MARGIN),
    height: Math.ceil(bounds.height + 2 * MARGIN),
    nodes: boxes.map((box, index) => {
      const { x = 0, y = 0 } = placed[index]?.position ?? {}
      return { ...box, x: x - bounds.x + MARGIN, y: y - bounds.y + MARGIN }
    }),
  }
}

/** Tried in turn where the map's own arrangement is too wide. */
const NARROWER = ['flow-down', 'wrap']

/** The map as its type asks for it, or in the first arrangement whose words can be read at that width. */
export async function layOutMap(parts: MapParts, targetWidth = 0): Promise<MapLayout> {
  const boxes = parts.nodes.map(sized)
  const own = await arranged(parts, boxes, undefined)
  const fits = ({ width }: Size) => targetWidth <= 0 || targetWidth / width >= LEAST_SCALE
  if (fits(own)) return own
  for (const core of NARROWER) {
    const narrower = await arranged(parts, boxes, core)
    if (fits(narrower)) return narrower
  }
  return { ...own, fallbackWidth: Math.ceil(own.width * LEAST_SCALE) }
}
