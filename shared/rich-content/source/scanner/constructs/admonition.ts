/*
 * Reads the opener's name, then walks down the indented lines to find where the admonition ends.
 */
import { type Detector, island } from '../scanner'

const OPENER = /^(?:!!!|\?\?\?\+?)[ \t]+([A-Za-z][\w-]*)/

/** `!!! note` with the indented lines below it, as MkDocs writes them. */
export const mkdocsAdmonition: Detector = (scanner, { start, line, body }) => {
  const name = OPENER.exec(body)?.[1]?.toLowerCase()
  if (name === undefined) return undefined
  let last = line
  for (let below = line + 1; below < scanner.lineCount; below++) {
    scanner.tick(1)
    // Blank lines don't move last, so those behind the final indented line stay outside.
    if (scanner.lineIsBlank(below)) continue
    if (!/^(?: {4}|\t)/.test(scanner.lineText(below))) break
    last = below
  }
  return island('directive', start, scanner.contentEnd(last), { name, syntax: 'mkdocs' })
}
