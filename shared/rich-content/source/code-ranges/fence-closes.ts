import {
  concerns,
  type FenceClose,
  type FenceLineSource,
  type FenceMark,
  type FenceOpener,
  fenceMarkOf,
  holdsFences,
} from './fences'
import { indexFrom } from './positions'

interface MarkedLine extends FenceMark {
  readonly line: number
}

/** The marks that matter to fences of one kind, in the order of their lines. */
interface RelevantMarks {
  readonly lines: readonly number[]
  /** For a fence that begins before each mark: which mark closes it when it holds no fences. */
  readonly plain: readonly (number | undefined)[]
  /** The same when it holds some. */
  readonly balanced: readonly (number | undefined)[]
  /** How many more fences were opened than closed before each mark, and before the end. */
  readonly depths: readonly number[]
}

/**
 * What `findFenceClose` answers, for any number of fences of one text. A markdown fence whose inner ones never
 * balance is read to the end of the text, and a text can hold one on every other line.
 */
export class FenceCloses {
  /** The line after the last one that the source gives. */
  readonly end: number
  readonly #marks: readonly MarkedLine[]
  readonly #relevantMarks = new Map<string, RelevantMarks>()
  readonly #isStreaming: boolean

  constructor(source: FenceLineSource, from = 0) {
    const marks: MarkedLine[] = []
    let index = from
    for (; index < source.count; index++) {
      const line = source.line(index)
      if (line === null) break
      const mark = source.openTail?.(index) ? undefined : fenceMarkOf(line)
      if (mark) marks.push({ ...mark, line: index })
    }
    this.end = index
    this.#marks = marks
    this.#isStreaming = source.streaming ?? false
  }

  closeOf(openerLine: number, opener: FenceOpener): FenceClose {
    const { lines, plain, balanced, depths } = this.#relevantMarksOf(opener)
    const first = indexFrom(lines, openerLine + 1)
    const isOpenInside = (depths.at(-1) ?? 0) > (depths[first] ?? 0)
    const mark = holdsFences(opener)
      ? (balanced[first] ?? (isOpenInside && !this.#isStreaming ? plain[first] : undefined))
      : plain[first]
    const line = mark === undefined ? undefined : lines[mark]
    return line === undefined ? { line: this.end - 1, closed: false } : { line, closed: true }
  }

  #relevantMarksOf(opener: FenceOpener): RelevantMarks {
    const key = `${opener.char}${opener.ticks}${opener.lang === 'json'}`
    const known = this.#relevantMarks.get(key)
    if (known) return known
    const marks = this.#marks.filter((mark) => concerns(mark, opener))
    const depths = [0]
    for (const { role } of marks) {
      depths.push((depths.at(-1) ?? 0) + (role === 'opens' ? 1 : role === 'closes' ? -1 : 0))
    }
    const plain: (number | undefined)[] = new Array(marks.length)
    const balanced: (number | undefined)[] = new Array(marks.length)
    // From the end: the next mark at the same depth that opens nothing closes the fence. Nothing lies below that
    // depth before it, since what would lead there is such a mark itself.
    const nextAt = new Map<number, number>()
    let next: number | undefined
    for (let index = marks.length - 1; index >= 0; index--) {
      const depth = depths[index] ?? 0
      if (marks[index]?.role !== 'opens') {
        next = index
        nextAt.set(depth, index)
      }
      plain[index] = next
      balanced[index] = nextAt.get(depth)
    }
    const relevant = { lines: marks.map(({ line }) => line), plain, balanced, depths }
    this.#relevantMarks.set(key, relevant)
    return relevant
  }
}
