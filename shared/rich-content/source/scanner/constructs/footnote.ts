import { type Detector, island, type SourceScanner } from '../scanner'
import { isTreeLine } from './tree'

const LABEL = /^\[\^([^\]\s]+)\]:/
const INDENTED = /^(?: {4}|\t)/

/** The first line of the run of trees and blank lines that an arriving text ends with. */
function lastConnectorRun(scanner: SourceScanner): number {
  let line = scanner.lineCount
  while (line > 0 && (scanner.lineIsBlank(line - 1) || isTreeLine(scanner, line - 1))) line--
  scanner.tick(scanner.lineCount - line + 1)
  return line
}

/** Whether a tree may still be growing here, which could take the lines above it along. */
const connectorRunReachesEnd = (scanner: SourceScanner, line: number) =>
  line >= scanner.table(lastConnectorRun) && isTreeLine(scanner, line)

/** What a footnote says, with the lines that go on with it. */
export const footnoteDefinition: Detector = (scanner, { start, line, body }) => {
  const id = LABEL.exec(body)?.[1]
  if (id === undefined) return undefined
  const heldFootnote = () => scanner.openIsland('footnote_def', start, { id })
  let last = line
  for (let below = line + 1; below < scanner.lineCount; below++) {
    scanner.tick(1)
    if (scanner.lineIsBlank(below)) {
      while (below < scanner.lineCount && scanner.lineIsBlank(below)) below++
      if (below === scanner.lineCount || !INDENTED.test(scanner.lineText(below))) break
    }
    const text = scanner.lineText(below)
    if (!INDENTED.test(text)) {
      if (scanner.isOpenTail(below)) return heldFootnote()
      if (LABEL.test(text.trimStart())) break
      if (scanner.streaming && connectorRunReachesEnd(scanner, below)) return heldFootnote()
      const block = scanner.detectBlock(scanner.lineStart(below), below, false)
      if (block && scanner.mayDissolve(block)) return heldFootnote()
      if (block) break
    }
    last = below
  }
  const end = scanner.contentEnd(last)
  const mayGrow = scanner.paragraphMayGrow(end) || (scanner.streaming && end > scanner.provisionalFrom)
  return mayGrow ? heldFootnote() : island('footnote_def', start, end, { id })
}
