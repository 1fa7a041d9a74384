import { isTreeLine } from './constructs/tree'
import { scanInline } from './inline-scan'
import type { Island, SourceScanner } from './scanner'

/** A block that a later look at the text may still change. */
export interface Cut {
  readonly kind: 'prose' | 'island' | 'gap'
  readonly start: number
  readonly end: number
  readonly island?: Island
  readonly inlines: readonly Island[]
}

/** Where the lines of a paragraph stop, and the block below that stops them. */
interface Stop {
  readonly from: number
  readonly line: number
  readonly island: Island | undefined
  /** The first of the lines above the block that belong to it if it is a tree. */
  readonly root: number
}

/** Cuts a text into blocks, from its start to its end. */
export class SourceCutter {
  readonly cuts: Cut[] = []
  readonly #scanner: SourceScanner
  #stop: Stop = { from: 0, line: 0, island: undefined, root: 0 }

  constructor(scanner: SourceScanner) {
    this.#scanner = scanner
    const { text, provisionalFrom } = scanner
    let at = 0
    while (at < text.length) {
      const line = scanner.lineOf(at)
      const bodyStart = at + scanner.leadingSpace(at, scanner.contentEnd(line))
      if (bodyStart >= scanner.contentEnd(line)) {
        at = this.#addGap(at, line)
        continue
      }
      const island = at < provisionalFrom ? scanner.detectBlock(at, line, true) : undefined
      if (at >= provisionalFrom || (island && bodyStart >= provisionalFrom)) {
        this.#add({ kind: 'prose', start: at, end: text.length, inlines: [] })
        break
      }
      at = island ? this.#addIsland(island) : this.#addParagraph(at, line)
    }
  }

  #add(cut: Cut) {
    const { start, end } = cut
    if (start >= end) return
    const isGap = cut.kind === 'gap' || (cut.kind === 'prose' && this.#scanner.isBlank(start, end))
    const last = this.cuts.at(-1)
    if (!isGap) this.cuts.push(cut)
    else if (last?.kind === 'gap') this.cuts[this.cuts.length - 1] = { ...last, end }
    else this.cuts.push({ kind: 'gap', start, end, inlines: [] })
  }

  /** The rest of the line, and the blank lines below it. */
  #addGap(start: number, line: number): number {
    let last = line
    while (last + 1 < this.#scanner.lineCount && this.#scanner.lineIsBlank(last + 1)) last++
    const end = this.#scanner.lineEnd(last)
    this.#add({ kind: 'gap', start, end, inlines: [] })
    return end
  }

  #addIsland(island: Island): number {
    this.#add({ kind: 'island', start: island.start, end: island.end, island, inlines: [] })
    return island.end
  }

  #addParagraph(start: number, line: number): number {
    const scanner = this.#scanner
    const stop = this.#stopBelow(line)
    if (stop.island?.type === 'tree' && stop.root < stop.line) {
      const tree = { ...stop.island, start: stop.root <= line ? start : scanner.lineStart(stop.root) }
      if (stop.root <= line) return this.#addIsland(tree)
      const end = scanner.contentEnd(stop.root - 1)
      const { inlines, breakIsland } = scanInline(scanner, start, end)
      if (!breakIsland) {
        this.#add({ kind: 'prose', start, end, inlines })
        this.#add({ kind: 'gap', start: end, end: tree.start, inlines: [] })
        return this.#addIsland(tree)
      }
    }

    const end = scanner.contentEnd(stop.line - 1)
    const { inlines, breakIsland, isOrphan } = scanInline(scanner, start, end)
    if (!breakIsland) {
      this.#add({ kind: 'prose', start, end, inlines })
      return end
    }
    const island: Island = { ...breakIsland, fromParagraph: true }
    if (isOrphan) return this.#addIsland({ ...island, start: this.#takeBackProse(start) })
    this.#add({ kind: 'prose', start, end: island.start, inlines })
    return this.#addIsland(island)
  }

  /** Removes all since the last island, and answers where that began. */
  #takeBackProse(start: number): number {
    let first = start
    for (let last = this.cuts.at(-1); last && last.kind !== 'island'; last = this.cuts.at(-1)) {
      first = last.start
      this.cuts.pop()
    }
    return first
  }

  /** What stops a paragraph that begins on this line. All lines down to there have the same answer. */
  #stopBelow(line: number): Stop {
    if (line >= this.#stop.from && line < this.#stop.line) return this.#stop
    const scanner = this.#scanner
    let below = line + 1
    let island: Island | undefined
    for (; below < scanner.lineCount && !scanner.lineIsBlank(below); below++) {
      island = scanner.detectBlock(scanner.lineStart(below), below, false)
      if (island) break
    }
    if (island && scanner.mayDissolve(island)) scanner.undecidedBreaks.add(scanner.contentEnd(below - 1))
    let root = below
    while (island?.type === 'tree' && root > line && isRootLine(scanner, root - 1)) root--
    this.#stop = { from: line, line: below, island, root }
    return this.#stop
  }
}

const HEADING = /^\s*#{1,6}\s/

/** Whether the line may be the root of a tree below it. */
export function isRootLine(scanner: SourceScanner, line: number): boolean {
  const text = scanner.lineText(line)
  scanner.tick(text.trim().length + 1)
  return !scanner.lineIsBlank(line) && !isTreeLine(scanner, line) && !HEADING.test(text)
}
