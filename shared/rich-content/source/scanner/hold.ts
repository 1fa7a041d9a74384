import { isTreeLine } from './constructs/tree'
import { type Cut, isRootLine } from './cuts'
import type { SourceScanner } from './scanner'

const asProse = ({ start, end }: Cut): Cut => ({ kind: 'prose', start, end, inlines: [] })

const withInlinesUpTo = (cut: Cut, limit: number): Cut => ({
  ...cut,
  inlines: cut.inlines.filter(({ end }) => end <= limit),
})

/** The cuts of a text that is still arriving, without the islands that its next characters could change. */
export function holdUndecided(scanner: SourceScanner, cuts: readonly Cut[]): Cut[] {
  const { provisionalFrom } = scanner
  const certain = cuts.map((cut) => {
    if (cut.end <= provisionalFrom) return cut
    if (cut.kind === 'prose') return withInlinesUpTo(cut, provisionalFrom)
    return cut.island?.fromParagraph && cut.start < provisionalFrom ? asProse(cut) : cut
  })
  openLastIsland(scanner, certain)

  const held = treeRootHold(scanner, certain)
  for (let index = certain.length - 1; index >= 0; index--) {
    const cut = certain[index]
    if (!cut || cut.end <= held) break
    if (cut.kind === 'prose') certain[index] = withInlinesUpTo(cut, held)
    else if (cut.kind === 'island') certain[index] = asProse(cut)
  }
  return certain
}

/** An island that ends on the line that is still being written may yet go on. */
function openLastIsland(scanner: SourceScanner, cuts: Cut[]) {
  const lastLine = scanner.lineCount - 1
  const index = cuts.findLastIndex(({ kind }) => kind !== 'gap')
  const last = cuts[index]
  if (!scanner.isOpenTail(lastLine) || !last?.island?.complete || last.end <= scanner.lineStart(lastLine)) return
  const end = scanner.text.length
  cuts.splice(index, cuts.length, { ...last, end, island: { ...last.island, end, complete: false } })
}

/**
 * From here on the text keeps no islands, since a tree that is still growing could take them as its root: the line that
 * is being written, the lines of a tree above it, and the plain lines on top of those.
 */
function treeRootHold(scanner: SourceScanner, cuts: readonly Cut[]): number {
  const settledUpTo = settledEnds(scanner, cuts)
  const holdOf = (line: number) => settledUpTo[line] ?? 0
  const isSettled = (line: number) =>
    scanner.isBlank(holdOf(line), scanner.contentEnd(line)) && !scanner.lineIsBlank(line)
  let held = scanner.text.length
  let top = scanner.lineCount
  if (scanner.isOpenTail(top - 1)) {
    if (isSettled(top - 1)) return held
    top--
    if (!scanner.lineIsBlank(top)) held = holdOf(top)
  }
  for (let line = top - 1; line >= 0 && !isSettled(line); line--) {
    scanner.tick(1)
    if (scanner.lineIsBlank(line)) continue
    if (!isTreeLine(scanner, line)) break
    top = line
    held = holdOf(line)
  }
  for (let line = top - 1; line >= 0 && !isSettled(line) && isRootLine(scanner, line); line--) {
    held = holdOf(line)
    if (held > scanner.lineStart(line)) break
  }
  return held
}

/** Up to where each line is covered, from its start, by islands that stay as they are. */
function settledEnds(scanner: SourceScanner, cuts: readonly Cut[]): number[] {
  const ends: number[] = []
  let index = 0
  for (let line = 0; line < scanner.lineCount; line++) {
    const start = scanner.lineStart(line)
    let end = start
    while ((cuts[index]?.end ?? end) <= start && index < cuts.length) index++
    for (let at = index; ; at++) {
      const cut = cuts[at]
      if (!cut?.island || cut.start > end || cut.island.fromParagraph || scanner.mayDissolve(cut.island)) break
      const firstLine = scanner.lineOf(cut.start)
      const firstStart = scanner.lineStart(firstLine)
      const isCounted =
        firstLine === line || cut.start === firstStart || (ends[firstLine] ?? 0) >= scanner.contentEnd(firstLine)
      if (!isCounted) break
      end = Math.min(cut.end, scanner.contentEnd(line))
      if (cut.end >= scanner.contentEnd(line)) break
    }
    ends.push(end)
  }
  return ends
}
