import { BacktickRunIndex, backtickRunLength } from './backtick-runs'

export interface CodeRange {
  readonly start: number
  readonly end: number
  readonly kind: 'fence' | 'span'
}

/** Whether two runs of so many backticks are no span after all; the first one is then ordinary text. */
export type SpanVeto = (text: string, openerStart: number, ticks: number, closerStart: number) => boolean

/** The inline code between the two offsets, as if the text began and ended there. */
export function codeSpansIn(text: string, from: number, to: number, veto?: SpanVeto): CodeRange[] {
  const spans: CodeRange[] = []
  // Cut out, or the search for the next mark would read on to the end of the text from every stretch.
  const stretch = text.slice(from, to)
  let runs: BacktickRunIndex | undefined
  const marks = /[\\`]/g
  for (let mark = marks.exec(stretch); mark; mark = marks.exec(stretch)) {
    if (mark[0] === '\\') {
      marks.lastIndex = mark.index + 2
      continue
    }
    const ticks = backtickRunLength(stretch, mark.index)
    runs ??= new BacktickRunIndex(stretch)
    const closer = runs.next(ticks, mark.index + ticks)
    if (closer === -1 || veto?.(text, from + mark.index, ticks, from + closer)) {
      marks.lastIndex = mark.index + ticks
      continue
    }
    marks.lastIndex = closer + ticks
    spans.push({ start: from + mark.index, end: from + closer + ticks, kind: 'span' })
  }
  return spans
}

/** The code inside an inline span, given the span as it is written. */
export function inlineCodeText(raw: string): string {
  const ticks = backtickRunLength(raw, 0)
  const inside = raw.slice(ticks, Math.max(ticks, raw.length - ticks))
  const isPadded = inside.length > 1 && inside.startsWith(' ') && inside.endsWith(' ') && /\S/.test(inside)
  return isPadded ? inside.slice(1, -1) : inside
}
