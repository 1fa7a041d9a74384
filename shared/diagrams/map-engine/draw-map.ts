/*
 * Turns a map whose boxes already have their places into one string of SVG markup. drawMap picks a
 * tone for each box, finds the two boxes of each link, and joins style, arrow head, lines and
 * boxes in that order; SVG paints later elements on top, so the boxes lie over the lines. No box
 * is sized and no text is wrapped here: the offsets rest on the same fonts and padding from which
 * the layout worked out the heights.
 */
import { escapeHtml } from '@quendal/kit/escape-html'
import { assignDiagramTones, type Tone } from '../diagram-block/elements/tones'
import { curveBetween, facingSides, middleOf, round } from '../diagram-block/paper/curve'
import type { Box, Point } from '../layouts/graph'
import { FONTS, type MapLayout, type PlacedMapNode } from './map-layout'
import type { MapLink, MapParts } from './map-parts'
import { type MapTheme, mapStyles } from './map-styles'

interface DrawnMap {
  readonly title: string
  readonly parts: MapParts
  readonly layout: MapLayout
  readonly theme: MapTheme
  /** Of the drawing in its page. */
  readonly id: string
}

/**
 * SVG places text by its baseline, so the font size is added to the top edge. Label lines that
 * start at y 12 get the baselines 26 and 44.
 */
const textLines = (lines: readonly string[], { x, y }: Point, kind: 'label' | 'small'): string => {
  const { size, line } = FONTS[kind]
  return (
    lines
      .map(
        (text, index) =>
          `<text class="ovd-${kind}" x="${round(x)}" y="${round(y + index * line + size)}">${escapeHtml(text)}</text>`,
      )
      // Without the blank, a screen reader would join the last word of a line to the first of the next one.
      .join(' ')
  )
}

/**
 * Has to equal the padding in map-layout.ts, which reckons the box sizes with it; otherwise the
 * words leave their box.
 */
const PADDING = 12

function drawNode(placed: PlacedMapNode, tone: Tone): string {
  const { node, x, y, width, height, label, description, details } = placed
  const left = x + PADDING
  const afterLabel = y + PADDING + label.length * FONTS.label.line
  // The half padding before the details is part of the box height too, and only when there are
  // details. With y 0, one label line and two description lines, the details start at 30 + 30 + 6
  // = 66.
  const afterDescription = afterLabel + description.length * FONTS.small.line + (details.length > 0 ? PADDING / 2 : 0)
  const rectangle = (className: string, grown = 0) =>
    `<rect class="${className}" x="${round(x - grown)}" y="${round(y - grown)}" width="${round(width + 2 * grown)}" height="${round(height + 2 * grown)}" rx="${8 + grown}"/>`
  return [
    `<g class="ovd-node ovd-${tone}" data-node="${escapeHtml(node.id)}" data-label="${escapeHtml(node.label)}" data-type="${escapeHtml(node.nodeType ?? '')}" tabindex="0" role="button">`,
    rectangle('ovd-ring', 3),
    rectangle('ovd-box'),
    `<rect class="ovd-bar" x="${round(x)}" y="${round(y + 8)}" width="3" height="${round(height - 16)}"/>`,
    textLines(label, { x: left, y: y + PADDING }, 'label'),
    textLines(description, { x: left, y: afterLabel }, 'small'),
    textLines(details, { x: left, y: afterDescription }, 'small'),
    `<circle class="ovd-mark" cx="${round(x + width - 4)}" cy="${round(y + 4)}" r="6"/>`,
    '</g>',
  ].join(' ')
}

function drawLine({ label, dashed }: MapLink, source: Box, target: Box, id: string): string {
  const sides = facingSides(source, target)
  const from = middleOf(source, sides.source)
  const to = middleOf(target, sides.target)
  const path = curveBetween(from, to, sides.source === 'left' || sides.source === 'right')
  const [x, y] = [(from.x + to.x) / 2, (from.y + to.y) / 2]
  // The browser looks up the arrow head by its id in the whole page, so two drawings in one page
  // need different ids.
  const line = `<path class="ovd-line${dashed ? ' ovd-dashed' : ''}" d="${path}" marker-end="url(#${id}-head)"/>`
  if (!label) return line
  const { size, line: lineHeight } = FONTS.small
  // Estimated with the same share per letter as the box widths. Spreading counts a character
  // outside the basic plane once: "async" gives 5 * 12 * 0.58 + 8 = 42.8.
  const width = [...label].length * size * 0.58 + 8
  return (
    line +
    `<rect class="ovd-plate" x="${round(x - width / 2)}" y="${round(y - lineHeight / 2)}" width="${round(width)}" height="${lineHeight}" rx="3"/>` +
    `<text class="ovd-small ovd-line-label" x="${round(x)}" y="${round(y + size / 3)}" text-anchor="middle">${escapeHtml(label)}</text>`
  )
}

/** The map as an SVG document, which also stands alone. */
export function drawMap({ title, parts, layout, theme, id }: DrawnMap): string {
  const tones = assignDiagramTones(parts.nodes, parts.links)
  const toneOf = (node: string) => tones.nodes.get(node) ?? 'slate'
  const boxes = new Map(layout.nodes.map((placed) => [placed.node.id, placed]))
  const lines = parts.links.map((link) => {
    const source = boxes.get(link.source)
    const target = boxes.get(link.target)
    // A link without both boxes, or from a box to itself, leaves an empty string, which the join
    // swallows.
    return source && target && source !== target ? drawLine(link, source, target, id) : ''
  })
  const used = [...new Set(parts.nodes.map((node) => toneOf(node.id)))]
  const { width, height } = layout
  return [
    `<svg xmlns="http://www.w3.org/2000/svg" id="${id}" class="ovd" data-theme="${theme}" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}" role="group" aria-label="${escapeHtml(title)}">`,
    `<style>${mapStyles(id, used)}</style>`,
    `<defs><marker id="${id}-head" viewBox="0 0 10 10" refX="9" refY="5" markerWidth="7" markerHeight="7" orient="auto"><path class="ovd-head" d="M0 0 L10 5 L0 10 Z"/></marker></defs>`,
    ...lines,
    ...layout.nodes.map((placed) => drawNode(placed, toneOf(placed.node.id))),
    '</svg>',
  ].join('')
}
