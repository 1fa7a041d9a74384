// Blocks whose text is markdown are edited line by line.
import type { Splice } from './positioned-json'

export interface TextLine {
  readonly start: number
  /** Before its line break. */
  readonly end: number
  readonly text: string
}

export function linesIn(text: string): TextLine[] {
  // A byte-order mark is no part of the first line.
  let next = text.startsWith('\uFEFF') ? 1 : 0
  return text
    .slice(next)
    .split('\n')
    .map((line) => {
      const start = next
      next += line.length + 1
      const content = line.endsWith('\r') ? line.slice(0, -1) : line
      return { start, end: start + content.length, text: content }
    })
}

/** A typed text without its line breaks, which would end the line that it goes into. */
export const onOneLine = (text: string): string =>
  text
    .split(/[\r\n]+/)
    .map((part) => part.trim())
    .filter(Boolean)
    .join(' ')

export interface RewrittenLine {
  /** The place of the line that it was; nothing for a new one. */
  readonly source: number | undefined
  readonly text: string
}

/** The lines that each old line's place gets, of which the places without any are empty lists. */
function linesByPlace(count: number, entries: readonly RewrittenLine[]): string[][] {
  const places = entries.flatMap(({ source }) => source ?? []).toSorted((one, other) => one - other)
  const filled = Array.from({ length: count }, (): string[] => [])
  let kept = -1
  for (const { source, text } of entries) {
    if (source !== undefined) kept++
    filled[places[Math.max(kept, 0)] ?? 0]?.push(text)
  }
  return filled
}

/**
 * Makes these the lines of a list, of which other lines may stand between. The lines that are kept take the places of the
 * old ones in their order, and new ones stand beside them.
 */
export function rewriteLines(
  text: string,
  slots: readonly { readonly start: number; readonly end: number }[],
  entries: readonly RewrittenLine[],
  lineEnd: string,
): Splice[] {
  const filled = linesByPlace(slots.length, entries)
  const splices: Splice[] = []
  let lastEnd = text.length
  for (let index = slots.length - 1; index >= 0; index--) {
    const { start = 0, end = 0 } = slots[index] ?? {}
    const lines = filled[index] ?? []
    if (lines.length > 0) {
      const next = lines.join(lineEnd)
      if (text.slice(start, end) !== next) splices.push({ start, end, text: next })
    } else if (end === lastEnd) {
      // No line break follows the last line, so the one before it goes.
      const [before = ''] = /\r?\n$/.exec(text.slice(Math.max(0, start - 2), start)) ?? []
      lastEnd = start - before.length
      splices.push({ start: lastEnd, end, text: '' })
    } else {
      const [after = ''] = /^\r?\n/.exec(text.slice(end, end + 2)) ?? []
      splices.push({ start, end: end + after.length, text: '' })
    }
  }
  return splices
}
