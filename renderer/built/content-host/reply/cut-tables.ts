import { createLineContext } from '@quendal/rich-content/line-context'
import { findTableEnd, isPipeTableStart } from '@quendal/rich-content/pipe-tables'

interface ProsePart {
  readonly raw: string
  readonly at: number
  readonly isTable: boolean
}

/** A note in a table stands in the text around it, so both have to be drawn as one. */
const HAS_NOTE = /\[\^/

/** The tables of a stretch of prose, and what stands between them. Joined again, the parts give the text. */
export function cutTables(text: string): readonly ProsePart[] {
  const whole = { raw: text, at: 0, isTable: false }
  if (!text.includes('|') || !text.includes('-')) return [whole]
  const lines = text.split('\n')
  const context = createLineContext()
  const parts: ProsePart[] = []
  let at = 0
  let first = 0
  function take(end: number, isTable: boolean): void {
    if (end === first) return
    const raw = lines.slice(first, end).join('\n') + (end < lines.length ? '\n' : '')
    parts.push({ raw, at, isTable })
    at += raw.length
    first = end
  }
  for (let line = 0; line < lines.length; line++) {
    if (/^\s/.test(lines[line] ?? '') || !isPipeTableStart(lines, line, context)) continue
    const end = findTableEnd(lines, line, context)
    if (!HAS_NOTE.test(lines.slice(line, end).join('\n'))) {
      take(line, false)
      take(end, true)
    }
    line = end - 1
  }
  take(lines.length, false)
  return parts
}
