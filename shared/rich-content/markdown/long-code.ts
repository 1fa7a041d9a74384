// The parser reads each character of code anew, only to copy it. So of very long code, such as JSON of megabytes, it gets
// the beginning alone, and the rest comes back into its tree.

import type { Position } from 'unist'
import { type MarkdownNode, placeOf } from './markdown-tree'

const LONG_CODE = 50_000
/** How many characters of such code the parser gets, at least. */
const KEPT = 1000

/** Code that can't stand further in. */
const OPENER = /^(?:(`{3,})[^`\n]*|(~{3,})[^\n]*)\n/gm
/**
 * The code is cut behind such a character, so that the line before the cut is neither blank nor the end of the code.
 */
const WORDS = /[^\s`~]/g

interface Cut {
  /** Where the code begins in the short text. */
  readonly code: number
  /** Where the rest is missing there. */
  readonly at: number
  /** How far the code goes before that. */
  readonly kept: string
  readonly rest: string
  readonly lines: number
}

interface ShortText {
  readonly text: string
  /** The blocks of the short text as those of the whole one; nothing when the parser took something else for code. */
  restore(blocks: readonly MarkdownNode[]): MarkdownNode[] | undefined
}

const lineBreakBefore = (source: string, end: number): number =>
  /(?:\r?\n)?$/.exec(source.slice(end - 2, end))?.[0].length ?? 0

function* longCodeIn(source: string) {
  OPENER.lastIndex = 0
  for (let opener = OPENER.exec(source); opener; opener = OPENER.exec(source)) {
    const start = OPENER.lastIndex
    const [, ticks, tildes = ''] = opener
    const closer = new RegExp(`^ {0,3}${ticks ?? tildes}+[ \\t]*$`, 'gm')
    closer.lastIndex = start
    const end = closer.exec(source)?.index ?? source.length
    if (end - start > LONG_CODE) yield { opener: opener.index, start, end: end - lineBreakBefore(source, end) }
    if (end === source.length) return
    OPENER.lastIndex = closer.lastIndex
  }
}

export function withoutLongCode(source: string): ShortText | undefined {
  const cuts: Cut[] = []
  const parts: string[] = []
  let copied = 0
  let length = 0
  for (const { opener, start, end } of longCodeIn(source)) {
    WORDS.lastIndex = start + KEPT
    const from = WORDS.test(source) ? WORDS.lastIndex : end
    if (from >= end) continue
    const rest = source.slice(from, end)
    parts.push(source.slice(copied, from))
    cuts.push({
      code: length + opener - copied,
      at: length + from - copied,
      kept: source.slice(start, from),
      rest,
      lines: rest.match(/\r\n|\n|\r/g)?.length ?? 0,
    })
    length += from - copied
    copied = end
  }
  if (cuts.length === 0) return undefined
  const text = parts.join('') + source.slice(copied)
  return { text, restore: (blocks) => restored(blocks, cuts, text, source) }
}

function restored(blocks: readonly MarkdownNode[], cuts: readonly Cut[], text: string, source: string) {
  let found = 0
  function moved(point: Position['start']): Position['start'] {
    const { line, column, offset = 0 } = point
    if (offset === text.length) return placeOf(source).end
    const above = cuts.filter(({ at }) => at < offset)
    if (above.length === 0) return point
    return {
      line: above.reduce((sum, { lines }) => sum + lines, line),
      column,
      offset: above.reduce((sum, { rest }) => sum + rest.length, offset),
    }
  }
  const restoreNode = (node: MarkdownNode): MarkdownNode => {
    const { type, value, position, children } = node
    const cut = type === 'code' ? cuts.find(({ code }) => code === position?.start.offset) : undefined
    const isCut = cut !== undefined && value?.startsWith(cut.kept) === true
    if (isCut) found++
    return {
      ...node,
      ...(isCut && { value: cut.kept + cut.rest + value?.slice(cut.kept.length) }),
      ...(position && { position: { start: moved(position.start), end: moved(position.end) } }),
      ...(children && { children: children.map(restoreNode) }),
    }
  }
  const whole = blocks.map(restoreNode)
  return found === cuts.length ? whole : undefined
}
