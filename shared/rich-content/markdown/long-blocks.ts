// A long list, table or code is cut into parts of the same kind, so that one that goes on isn't read anew from its start.

import type { Position } from 'unist'
import type { MarkdownNode } from './markdown-tree'

/** A block, or a part of one. */
interface BlockPart {
  readonly node: MarkdownNode
  /**
   * The part goes on with the block above it. It can be read by itself with this text in front: the head of its table, or
   * the line that opens its code.
   */
  readonly lead?: string
}

const FENCE = /(?:`{3,}|~{3,}).*\n/y
const TABLE_HEAD = /.*\n.*\n/y

const offsetOf = (node: MarkdownNode | undefined) => node?.position?.start.offset ?? 0

/** A list is loose when a blank line parts two of its items. */
const isLooseBetween = (above: MarkdownNode | undefined, below: MarkdownNode | undefined, source: string) =>
  /\n[ \t]*\r?\n/.test(source.slice(above?.position?.end.offset, offsetOf(below)))

function partOfList(list: MarkdownNode, children: MarkdownNode[], source: string): MarkdownNode {
  const spread = children.some((item, index) => index > 0 && isLooseBetween(children[index - 1], item, source))
  return { ...list, children, spread }
}

/** Its items or rows in runs of at least that length. */
function runsOf(block: MarkdownNode, length: number): MarkdownNode[][] {
  const runs: MarkdownNode[][] = [[]]
  for (const child of block.children ?? []) {
    const run = runs.at(-1) ?? []
    const canBegin = child.position?.start.column === 1
    if (canBegin && run.length > 0 && offsetOf(child) - offsetOf(run[0]) >= length) runs.push([child])
    else run.push(child)
  }
  return runs
}

function partsOfCode(code: MarkdownNode, source: string, length: number, before?: string): BlockPart[] {
  const { value = '', position } = code
  FENCE.lastIndex = offsetOf(code)
  const lead = before ?? FENCE.exec(source)?.[0]
  const start = before === undefined ? FENCE.lastIndex : offsetOf(code)
  // Code that stands further in has lost its indents.
  if (!position || lead === undefined || !source.startsWith(value, start)) return [{ node: code }]
  const parts: BlockPart[] = []
  let line = position.start.line + (before === undefined ? 1 : 0)
  for (let from = 0; from <= value.length; ) {
    const cut = value.indexOf('\n', from + length)
    const to = cut === -1 || value.length - cut < length ? value.length : cut
    const text = value.slice(from, to)
    const begin = parts.length === 0 ? position.start : { line, column: 1, offset: start + from }
    parts.push({
      node: { ...code, value: text, position: { start: begin, end: position.end } },
      ...(parts.length > 0 && { lead }),
    })
    line += text.split('\n').length
    from = to + 1
  }
  return parts
}

/** The block in parts of at least that length, if it is long enough and can be cut. It may be a part itself, with a lead. */
export function partsOf(block: MarkdownNode, source: string, length: number, before?: string): BlockPart[] {
  const { position, type } = block
  const isLong = position && (position.end.offset ?? 0) - offsetOf(block) >= 2 * length
  if (!isLong || position.start.column !== 1) return [{ node: block }]
  if (type === 'code') return partsOfCode(block, source, length, before)
  if (type !== 'list' && type !== 'table') return [{ node: block }]

  TABLE_HEAD.lastIndex = offsetOf(block)
  const lead = before ?? (type === 'table' ? TABLE_HEAD.exec(source)?.[0] : '')
  const runs = runsOf(block, length)
  if (lead === undefined || runs.length === 1) return [{ node: block }]
  return runs.map((run, index): BlockPart => {
    const part = type === 'list' ? partOfList(block, run, source) : { ...block, children: run }
    const start = run[0]?.position?.start ?? position.start
    const end = (index === runs.length - 1 ? undefined : run.at(-1)?.position?.end) ?? position.end
    return { node: { ...part, position: { start, end } }, ...(index > 0 && { lead }) }
  })
}

/** A part that was read behind its lead, without what the lead says. */
export function withoutLead(part: MarkdownNode, start: Position['start']): MarkdownNode {
  const position = part.position && { start, end: part.position.end }
  return part.type === 'table' ? { ...part, children: part.children?.slice(1), position } : { ...part, position }
}

/** The parts of a block as one. */
export function joinParts(parts: readonly MarkdownNode[], source: string): MarkdownNode | undefined {
  const [first, ...others] = parts
  if (!first || others.length === 0) return first
  const end = parts.at(-1)?.position?.end
  const position = first.position && end && { start: first.position.start, end }
  if (first.type === 'code') return { ...first, value: parts.map(({ value }) => value).join('\n'), position }
  const children = parts.flatMap((part) => part.children ?? [])
  if (first.type !== 'list') return { ...first, children, position }
  const spread = parts.some(
    (part, index) =>
      part.spread || (index > 0 && isLooseBetween(parts[index - 1]?.children?.at(-1), part.children?.[0], source)),
  )
  return { ...first, children, position, spread }
}
