/** The block that a line starts. `prefix` is the length of the marker before its text, which isn't drawn. */
export type LineBlock =
  | { kind: 'fence-start' | 'fence-end' | 'code' | 'rule' | 'blank' }
  | { kind: 'heading'; level: number; prefix: number }
  | { kind: 'bullet'; indent: number; prefix: number }
  | { kind: 'ordered'; indent: number; marker: string; prefix: number }
  | { kind: 'quote' | 'paragraph'; prefix: number }

const FENCE_START = /^\s{0,3}(`{3,}(?=[^`]*$)|~{3,})/
const FENCE_END = /^\s{0,3}(`{3,}|~{3,})\s*$/
const RULE = /^\s{0,3}([-*_])(?:\s*\1){2,}\s*$/
const HEADING = /^\s{0,3}(#{1,6})\s+/
const BULLET = /^(\s*)[-*+]\s+/
const ORDERED = /^(\s*)(\d{1,9})[.)]\s+/
const QUOTE = /^\s{0,3}>\s?/

/** Reads each line by itself. Only whether a fenced piece of code is open goes on from line to line. */
export function lineBlocks(lines: readonly string[]): LineBlock[] {
  let fence: string | undefined
  return lines.map((line) => {
    if (fence !== undefined) {
      if (!closes(fence, line)) return { kind: 'code' }
      fence = undefined
      return { kind: 'fence-end' }
    }
    fence = FENCE_START.exec(line)?.[1]
    return fence === undefined ? blockOf(line) : { kind: 'fence-start' }
  })
}

function closes(fence: string, line: string): boolean {
  const end = FENCE_END.exec(line)?.[1]
  return end !== undefined && end[0] === fence[0] && end.length >= fence.length
}

function blockOf(line: string): LineBlock {
  if (RULE.test(line)) return { kind: 'rule' }
  if (line.trim() === '') return { kind: 'blank' }
  const heading = HEADING.exec(line)
  if (heading) return { kind: 'heading', level: heading[1]?.length ?? 1, prefix: heading[0].length }
  const bullet = BULLET.exec(line)
  if (bullet) return { kind: 'bullet', indent: bullet[1]?.length ?? 0, prefix: bullet[0].length }
  const ordered = ORDERED.exec(line)
  if (ordered) {
    return { kind: 'ordered', indent: ordered[1]?.length ?? 0, marker: `${ordered[2]}.`, prefix: ordered[0].length }
  }
  const quote = QUOTE.exec(line)
  return quote ? { kind: 'quote', prefix: quote[0].length } : { kind: 'paragraph', prefix: 0 }
}
