import { indexFrom } from '../../code-ranges/positions'
import { isTableDelimiterRow } from '../../pipe-tables'
import { type Detector, island, type SourceScanner } from '../scanner'

const BOX_DRAWING = /[├└│┌┐┘┬┴┤┼─]/g
const BRANCH = /^[ \t|]*(?:[+|]-|`-+[ \t])/
const FEWEST_LINES = 3

/** Looked up rather than searched for: a long line can be asked about at many places. */
function boxDrawings(scanner: SourceScanner): number[] {
  scanner.tick(scanner.text.length)
  return Array.from(scanner.text.matchAll(BOX_DRAWING), ({ index }) => index)
}

/** Whether the line, or the rest of it, draws a branch of a tree, such as one of folders and files. */
export function isTreeLine(scanner: SourceScanner, line: number, from = scanner.lineStart(line)): boolean {
  const end = scanner.contentEnd(line)
  const boxes = scanner.table(boxDrawings)
  if ((boxes[indexFrom(boxes, from)] ?? end) < end) return true
  const text = scanner.text.slice(from, end)
  return BRANCH.test(text) && !isTableDelimiterRow(text)
}

/** From each line on: how many lines of a tree follow each other, blank ones aside, and which is the last. */
function treeRuns(scanner: SourceScanner): { readonly lengths: Uint32Array; readonly lasts: Uint32Array } {
  const lengths = new Uint32Array(scanner.lineCount + 1)
  const lasts = new Uint32Array(scanner.lineCount + 1)
  for (let line = scanner.lineCount - 1; line >= 0; line--) {
    const isBlank = scanner.lineIsBlank(line)
    if (!isBlank && !isTreeLine(scanner, line)) continue
    const below = lengths[line + 1] ?? 0
    lengths[line] = below + (isBlank ? 0 : 1)
    lasts[line] = below === 0 ? line : (lasts[line + 1] ?? line)
  }
  scanner.tick(scanner.text.length)
  return { lengths, lasts }
}

export const tree: Detector = (scanner, { start, line, bodyStart }) => {
  if (!isTreeLine(scanner, line, bodyStart)) return undefined
  const { lengths, lasts } = scanner.table(treeRuns)
  const below = lengths[line + 1] ?? 0
  return below + 1 < FEWEST_LINES ? undefined : island('tree', start, scanner.contentEnd(lasts[line + 1] ?? line))
}
