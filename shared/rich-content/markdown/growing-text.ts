// A text that arrives in pieces is parsed from its last block on. What stands above is kept, unless a new definition
// changes what its links and notes mean.

import { splitProperties } from '@quendal/rich-content/front-matter/split-front-matter'
import type { Position } from 'unist'
import { joinParts, partsOf, withoutLead } from './long-blocks'
import { copyNode, type MarkdownNode } from './markdown-tree'

/** Blocks that were parsed together, and that nothing below them can change. */
interface Stretch {
  readonly start: number
  /** Counted from 1. */
  readonly line: number
  /** Where the first block goes on with the last one above: what the parser needs in front of it. */
  readonly lead?: string
  readonly nodes: readonly MarkdownNode[]
  /** The names that links and notes in the whole text can refer to, where it defines them. */
  readonly labels: readonly string[]
}

export interface GrowingText {
  readonly source: string
  readonly stretches: readonly Stretch[]
}

type Parse = (text: string) => MarkdownNode

/** How far apart two stretches begin at least; a text of many short blocks would else be cut into too many. */
const SHORTEST_STRETCH = 200

/** Blocks that nothing below another one can change. A term, say, may still be joined by the next one. */
const CLOSED_BLOCKS = new Set(['paragraph', 'table', 'list', 'blockquote', 'thematicBreak'])
/** The same, and they begin at any line: no paragraph above can go on with that. */
const SHARP_BLOCKS = new Set(['heading', 'code', 'math', 'containerDirective', 'footnoteDefinition'])
/** Blocks that need a blank line above. A rule is none: on top of a text it would open front matter. */
const SOFT_BLOCKS = new Set(['paragraph', 'list', 'blockquote', 'table'])

const offsetOf = (node: MarkdownNode | undefined) => node?.position?.start.offset ?? 0

/** Whether the text could be cut before the second node, and both halves parsed by themselves. */
function isCutBefore(above: MarkdownNode | undefined, node: MarkdownNode, source: string): boolean {
  const start = offsetOf(node)
  return (
    above !== undefined &&
    (CLOSED_BLOCKS.has(above.type) || SHARP_BLOCKS.has(above.type)) &&
    node.position?.start.column === 1 &&
    /\S/.test(source[start] ?? '') &&
    (SHARP_BLOCKS.has(node.type) ||
      (SOFT_BLOCKS.has(node.type) && /\n[ \t]*\r?\n$/.test(source.slice(Math.max(0, start - 20), start))))
  )
}

const labelsOf = (nodes: readonly MarkdownNode[]): string[] =>
  nodes.flatMap((node) => {
    if (node.type === 'definition') return [node.label ?? '']
    return [...(node.type === 'footnoteDefinition' ? [`^${node.label}`] : []), ...labelsOf(node.children ?? [])]
  })

type StretchStart = Pick<Stretch, 'start' | 'line' | 'lead'>

function cutIntoStretches(nodes: readonly MarkdownNode[], source: string, first: StretchStart) {
  const stretches: (StretchStart & { nodes: MarkdownNode[] })[] = [{ ...first, nodes: [] }]
  const begin = (node: MarkdownNode, lead?: string) =>
    stretches.push({ start: offsetOf(node), line: node.position?.start.line ?? 1, lead, nodes: [node] })
  for (const [index, block] of nodes.entries()) {
    const last = stretches.at(-1)
    const isLong = offsetOf(block) - (last?.start ?? 0) >= SHORTEST_STRETCH
    const canBegin = isCutBefore(nodes[index - 1], block, source)
    const [whole, ...parts] = partsOf(block, source, SHORTEST_STRETCH, index === 0 ? first.lead : undefined)
    // A stretch that ends within code has nothing else in it: what stands below would be read as code too.
    const isAlone = parts.length > 0 && block.type === 'code'
    if (isAlone && index > 0 && !canBegin) {
      last?.nodes.push(block)
      continue
    }
    const node = whole?.node ?? block
    if (canBegin && (isLong || isAlone)) begin(node)
    else last?.nodes.push(node)
    for (const part of parts) begin(part.node, part.lead)
  }
  return stretches.map((stretch): Stretch => ({ ...stretch, labels: labelsOf(stretch.nodes) }))
}

/** Moves the nodes to where their text stands in the whole one. */
function moveNodes(nodes: readonly MarkdownNode[], offsets: number, lines: number): void {
  const moved = ({ line, column, offset = 0 }: Position['start']) => ({
    line: line + lines,
    column,
    offset: offset + offsets,
  })
  for (const node of nodes) {
    if (node.position) node.position = { start: moved(node.position.start), end: moved(node.position.end) }
    if (node.children) moveNodes(node.children, offsets, lines)
  }
}

const escapedLabel = (label: string) => label.replace(/[\\[\]]/g, '\\$&')

const definitionsOf = (labels: readonly string[]) => labels.map((label) => `[${escapedLabel(label)}]: x\n\n`).join('')

const comparable = (text: string) => text.replace(/\s+/g, ' ').toLowerCase()

/** Tells whether a text may name a label. Escaped characters can be written in more than one way. */
function namedIn(text: string): (label: string) => boolean {
  const words = comparable(text)
  return (label) => /[\\&]/.test(label) || words.includes(`${comparable(label)}]`)
}

interface Part extends StretchStart {
  /** Defined above the part, and below it: only the first definition of a name counts. */
  readonly above?: readonly string[]
  readonly below?: readonly string[]
}

function parsePart(parse: Parse, text: string, { start, line, lead, above = [], below = [] }: Part): MarkdownNode[] {
  if (start === 0 && below.length === 0) return parse(text).children ?? []
  const isNamed = namedIn(text)
  // The blank line keeps a rule on top of the part from opening front matter.
  const before = start === 0 ? '' : `\n${definitionsOf(above.filter(isNamed))}${lead ?? ''}`
  const after = below.length === 0 ? '' : `\n\n${definitionsOf(below.filter(isNamed))}`
  const end = before.length + text.length
  const nodes = (parse(before + text + after).children ?? []).filter((node) => {
    const offset = offsetOf(node)
    return offset >= before.length - (lead?.length ?? 0) && offset < end
  })
  moveNodes(nodes, start - before.length, line - before.split('\n').length)
  const [first, ...others] = nodes
  return first && lead !== undefined ? [withoutLead(first, { line, column: 1, offset: start }), ...others] : nodes
}

/** How many characters two texts have in common from their start. */
function commonLength(one: string, other: string): number {
  let low = 0
  let high = Math.min(one.length, other.length)
  while (low < high) {
    const middle = (low + high + 1) >> 1
    if (one.startsWith(other.slice(low, middle), low)) low = middle
    else high = middle - 1
  }
  return low
}

/** Up to where the text's lines stay what they are. The line that was the last one may have become another kind of block. */
const settledEnd = (text: string) => text.lastIndexOf('\n', text.lastIndexOf('\n') - 1) + 1

/** The stretches of the earlier text that also begin the new one. The last one may always go on. */
function keptStretches({ source: before, stretches }: GrowingText, source: string): readonly Stretch[] {
  // Only now does the block on top turn out to be front matter.
  if (splitProperties(source)?.raw !== splitProperties(before)?.raw) return []
  const common = commonLength(before, source)
  const settled = Math.min(common, settledEnd(before))
  return stretches.filter((_, index) => {
    const next = stretches[index + 1]
    return next !== undefined && before.slice(next.start, settled).includes('\n')
  })
}

/** How much longer changed stretches may have become for the one below them to be found again. */
const WIDEST_CHANGE = 200
/** How many neighbouring stretches may have changed at once. */
const MOST_CHANGED = 4

/** Where a stretch of the earlier text that still stands in the new one begins there, when those from `index` on have changed. */
function findUnchanged(source: string, from: number, { source: before, stretches }: GrowingText, index: number) {
  const settled = settledEnd(before)
  const first = stretches[index]
  for (let other = index + 1; other <= index + MOST_CHANGED; other++) {
    const stretch = stretches[other]
    const end = stretches[other + 1]?.start ?? before.length
    if (!first || !stretch || stretch.lead !== undefined || end > settled) return undefined
    const text = before.slice(stretch.start, end)
    const at = source.slice(from, from + end - first.start + WIDEST_CHANGE).indexOf(text)
    if (at !== -1) return { index: other, start: from + at, end: from + at + text.length }
  }
  return undefined
}

/**
 * The stretches of a text that has also changed further up, as it does when a note's number comes with the note: only
 * what differs is parsed, and what stands below that moves. Returns those that the earlier text leads to, and where the
 * next one begins.
 */
function movedStretches(parse: Parse, source: string, earlier: GrowingText, kept: readonly Stretch[]) {
  const { source: before, stretches } = earlier
  const settled = settledEnd(before)
  const found = [...kept]
  let index = kept.length
  let next: StretchStart | undefined = stretches[index]
  while (next && next.lead === undefined) {
    const unchanged = findUnchanged(source, next.start, earlier, index)
    const below = unchanged && stretches[unchanged.index]
    if (!below) break
    // Parsed with the one below it, which shows whether the text can still be cut between them.
    const nodes = parsePart(parse, source.slice(next.start, unchanged.end), {
      ...next,
      above: found.flatMap(({ labels }) => labels),
      below: stretches.slice(unchanged.index + 1).flatMap(({ labels }) => labels),
    })
    const cut = nodes.findIndex((node) => offsetOf(node) === unchanged.start)
    const first = nodes[cut]
    if (!first || !isCutBefore(nodes[cut - 1], first, source)) break
    found.push(...cutIntoStretches(nodes.slice(0, cut), source, next))

    const offsets = unchanged.start - below.start
    const lines = (first.position?.start.line ?? 1) - below.line
    for (index = unchanged.index; ; index++) {
      const stretch = stretches[index]
      if (!stretch) return undefined
      next = { start: stretch.start + offsets, line: stretch.line + lines, lead: stretch.lead }
      const lineEnd = before.indexOf('\n', stretches[index + 1]?.start ?? settled) + 1
      if (lineEnd === 0 || lineEnd > settled) break
      if (!source.startsWith(before.slice(stretch.start, lineEnd), next.start)) break
      const moved = stretch.nodes.map(copyNode)
      moveNodes(moved, offsets, lines)
      found.push({ ...stretch, ...next, nodes: moved })
    }
  }
  return next && found.length > kept.length ? { stretches: found, next } : undefined
}

/** The text's blocks, those of the earlier text kept where it grew out of that. */
function parseGrowingText(parse: Parse, source: string, earlier?: GrowingText): GrowingText {
  const begun = earlier ? keptStretches(earlier, source) : []
  const moved = earlier && movedStretches(parse, source, earlier, begun)
  const kept = moved?.stretches ?? begun
  const next = moved?.next ?? earlier?.stretches[kept.length]
  if (!earlier || !next || kept.length === 0) {
    const nodes = parse(source).children ?? []
    return { source, stretches: cutIntoStretches(nodes, source, { start: 0, line: 1 }) }
  }

  const keptLabels = kept.flatMap(({ labels }) => labels)
  const tail = cutIntoStretches(
    parsePart(parse, source.slice(next.start), { ...next, above: keptLabels }),
    source,
    next,
  )
  const known = new Set(earlier.stretches.flatMap((stretch) => stretch.labels).map(comparable))
  const now = new Set([...kept, ...tail].flatMap((stretch) => stretch.labels).map(comparable))
  const changed = [...known.symmetricDifference(now)]
  if (changed.length === 0) return { source, stretches: [...kept, ...tail] }

  const renewed = kept.map((stretch, index): Stretch => {
    if (stretch.nodes.every(({ type }) => type === 'code')) return stretch
    const text = source.slice(stretch.start, kept[index + 1]?.start ?? next.start)
    if (!changed.some(namedIn(text))) return stretch
    const above = kept.slice(0, index).flatMap((other) => other.labels)
    const below = [...kept.slice(index + 1), ...tail].flatMap((other) => other.labels)
    return { ...stretch, nodes: parsePart(parse, text, { ...stretch, above, below }) }
  })
  return { source, stretches: [...renewed, ...tail] }
}

/** A piece that is parsed in one go. */
const PIECE = 4000

/**
 * Parses a long text as if it arrived in pieces: the parser takes more than twice as long for twice as many quotes or lists.
 */
export function parseInPieces(parse: Parse, source: string, earlier?: GrowingText, piece = PIECE): GrowingText {
  let text = earlier
  let length = piece
  let end = (earlier?.source.length ?? 0) + piece
  while (end + piece < source.length) {
    const stretches = text?.stretches.length ?? 0
    const lineEnd = source.indexOf('\n', end) + 1
    if (lineEnd === 0) break
    text = parseGrowingText(parse, source.slice(0, lineEnd), text)
    // A single block that goes on and on would else be parsed anew with each piece.
    length = text.stretches.length > stretches ? piece : length * 2
    end = lineEnd + length
  }
  return parseGrowingText(parse, source, text)
}

export function blocksOf({ source, stretches }: GrowingText): MarkdownNode[] {
  const blocks: MarkdownNode[][] = []
  for (const { lead, nodes } of stretches) {
    for (const [index, node] of nodes.entries()) {
      if (index === 0 && lead !== undefined) blocks.at(-1)?.push(node)
      else blocks.push([node])
    }
  }
  return blocks.flatMap((parts) => joinParts(parts, source) ?? [])
}
