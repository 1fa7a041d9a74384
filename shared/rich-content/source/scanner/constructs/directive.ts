/*
 * Finds where a directive ends, with a stack of colon counts for the ones nested in it.
 */
import { type Detector, island } from '../scanner'

const OPENER = /^(::+)([A-Za-z][\w-]*)/
const CLOSER = /^:::+$/

/** `::name` on a line of its own, or `:::name` and what stands below it up to `:::`. */
export const directive: Detector = (scanner, { start, line, lineEnd, body }) => {
  const [, colons, name] = OPENER.exec(body) ?? []
  if (colons === undefined || name === undefined) return undefined
  if (colons.length === 2) return island('directive', start, lineEnd, { name, leaf: true })
  const open = [colons.length]
  for (let below = line + 1; below < scanner.lineCount; below++) {
    const text = scanner.lineText(below).trim()
    scanner.tick(text.length + 1)
    const inner = OPENER.exec(text)?.[1]?.length ?? 0
    // A closer needs at least as many colons as the innermost open directive: directly below ::::a
    // a line ::: is passed over, but with :::b in between it closes b.
    if (inner > 2) open.push(inner)
    else if (CLOSER.test(text) && text.length >= (open.at(-1) ?? 0)) open.pop()
    if (open.length === 0) return island('directive', start, scanner.contentEnd(below), { name })
  }
  return scanner.openIsland('directive', start, { name })
}
