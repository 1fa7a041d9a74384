import type { FenceLineSource } from '../code-ranges'
import { linesOf } from '../code-ranges/lines'
import { indexFrom } from '../code-ranges/positions'
import { displayMathPairs } from '../math-delimiters'
import type { IslandMeta, IslandType } from './blocks'

export interface Island {
  readonly type: IslandType
  readonly start: number
  readonly end: number
  readonly complete: boolean
  readonly meta: IslandMeta
  /** Found in the lines of a paragraph, which it ended. */
  readonly fromParagraph?: true
}

/** Where a construct may begin: at the start of a line, or behind an island that ended within the line. */
export interface Place {
  readonly start: number
  readonly line: number
  readonly lineEnd: number
  /** How much white space stands before the body. */
  readonly lead: number
  readonly bodyStart: number
  /** The rest of the line behind that white space. */
  readonly body: string
  /** Not below a line of a paragraph, nor inside a footnote. */
  readonly isTopLevel: boolean
}

/** The island that begins at the place; nothing when no construct of this sort does. */
export type Detector = (scanner: SourceScanner, place: Place) => Island | undefined

/** Counts roughly how many characters a scan looks at. */
export interface Meter {
  work: number
}

export interface ScanOptions {
  /** The text is still arriving. What its next characters could change then counts as prose. */
  readonly streaming?: boolean
  readonly meter?: Meter
}

export const island = (
  type: IslandType,
  start: number,
  end: number,
  meta: IslandMeta = {},
  complete = true,
): Island => ({ type, start, end, complete, meta })

/** One text with its lines, and the tables that those who look for constructs make of it. */
export class SourceScanner {
  readonly text: string
  readonly streaming: boolean
  readonly lineCount: number
  readonly lineStarts: readonly number[]
  /** Where the content of each line ends, and where the next line begins. */
  readonly contentEnds: readonly number[]
  readonly lineEnds: readonly number[]
  /** Where display math opens and closes. */
  readonly mathPairs: ReadonlyMap<number, number>
  /** From here on a text that is still arriving is held as prose. */
  provisionalFrom = Number.POSITIVE_INFINITY
  /** The ends of paragraphs below which the next block may still turn into more of the paragraph. */
  readonly undecidedBreaks = new Set<number>()
  readonly #detect: Detector
  readonly #detected = new Map<number, Island | undefined>()
  readonly #occurrences = new Map<string, readonly number[]>()
  readonly #tables = new Map<unknown, unknown>()
  readonly #meter: Meter | undefined

  constructor(text: string, { streaming = false, meter }: ScanOptions, detect: Detector) {
    this.text = text
    this.streaming = streaming
    this.#meter = meter
    this.#detect = detect
    const { starts, ends } = linesOf(text)
    const hasEmptyLast = text.endsWith('\n')
    this.lineCount = starts.length - (hasEmptyLast ? 1 : 0)
    this.lineStarts = starts
    this.lineEnds = [...starts.slice(1), ...(hasEmptyLast ? [] : [text.length])]
    // The last character may be the first half of a line's end.
    const isCut = streaming && text.endsWith('\r')
    this.contentEnds = isCut ? [...ends.slice(0, -1), text.length - 1] : ends
    this.mathPairs = displayMathPairs(text)
    this.tick(text.length)
  }

  tick(work: number): void {
    if (this.#meter) this.#meter.work += work
  }

  /** What this function makes of the text, made once. */
  table<Table>(make: (scanner: SourceScanner) => Table): Table {
    if (!this.#tables.has(make)) this.#tables.set(make, make(this))
    return this.#tables.get(make) as Table
  }

  #occurrencesOf(needle: string): readonly number[] {
    const known = this.#occurrences.get(needle)
    if (known) return known
    const found: number[] = []
    for (let at = this.text.indexOf(needle); at !== -1; at = this.text.indexOf(needle, at + 1)) found.push(at)
    this.#occurrences.set(needle, found)
    this.tick(this.text.length)
    return found
  }

  /** Where the needle first stands, at or after the offset; -1 when it doesn't. */
  next(needle: string, from: number): number {
    const found = this.#occurrencesOf(needle)
    return found[indexFrom(found, from)] ?? -1
  }

  /** Where the needle last begins before the offset; -1 when it doesn't. */
  previous(needle: string, before: number): number {
    const found = this.#occurrencesOf(needle)
    return found[indexFrom(found, before) - 1] ?? -1
  }

  /** Whether the needle stands whole between the two offsets. */
  holds(needle: string, from: number, to: number): boolean {
    const at = this.next(needle, from)
    return at !== -1 && at + needle.length <= to
  }

  lineOf(offset: number): number {
    return Math.min(indexFrom(this.lineStarts, offset + 1), this.lineCount) - 1
  }

  lineStart(line: number): number {
    return this.lineStarts[line] ?? this.text.length
  }

  contentEnd(line: number): number {
    return this.contentEnds[line] ?? this.text.length
  }

  /** Where the next line begins. */
  lineEnd(line: number): number {
    return this.lineEnds[line] ?? this.text.length
  }

  lineText(line: number): string {
    return this.text.slice(this.lineStart(line), this.contentEnd(line))
  }

  leadingSpace(from: number, to: number): number {
    let at = from
    while (at < to && isSpace(this.text, at)) at++
    return at - from
  }

  isBlank(from: number, to: number): boolean {
    return this.leadingSpace(from, to) >= to - from
  }

  lineIsBlank(line: number): boolean {
    return this.isBlank(this.lineStart(line), this.contentEnd(line))
  }

  /** Whether the line is the last one of an arriving text, and still being written. */
  isOpenTail(line: number): boolean {
    return this.streaming && line === this.lineCount - 1 && !this.text.endsWith('\n')
  }

  /** Whether a paragraph that ends here may go on with what is still to come. */
  paragraphMayGrow(end: number): boolean {
    if (!this.streaming) return false
    if (this.undecidedBreaks.has(end) || end === this.text.length) return true
    let at = end
    if (this.text[at] === '\r') at++
    if (this.text[at] === '\n') at++
    if (at === end) return false
    // A whole blank line has ended it.
    const isLastLine =
      at === this.text.length || (this.lineStart(this.lineCount - 1) <= at && !this.text.endsWith('\n'))
    return isLastLine && this.isBlank(at, this.text.length)
  }

  /** Whether the island may still turn out to be something else. */
  mayDissolve({ type, start, complete }: Island): boolean {
    if (!this.streaming) return false
    if (start >= this.provisionalFrom) return true
    if (complete) return false
    return type === 'math_block' || type === 'json' || this.isOpenTail(this.lineOf(start))
  }

  /** An island that begins in a paragraph and ends behind it. */
  spill(type: IslandType, start: number, end: number, paragraphEnd: number, meta: IslandMeta): Island {
    return this.paragraphMayGrow(paragraphEnd) ? this.openIsland(type, start, meta) : island(type, start, end, meta)
  }

  /** An island that nothing has closed yet. It runs to the end of the text. */
  openIsland(type: IslandType, start: number, meta: IslandMeta = {}): Island {
    return island(type, start, this.text.length, meta, false)
  }

  /** The block island that begins at the offset. Each place is looked at only once. */
  detectBlock(start: number, line: number, isTopLevel: boolean): Island | undefined {
    const key = start * 2 + Number(isTopLevel)
    if (this.#detected.has(key)) return this.#detected.get(key)
    const lineEnd = this.contentEnd(line)
    const lead = this.leadingSpace(start, lineEnd)
    const bodyStart = start + lead
    const body = this.text.slice(bodyStart, lineEnd)
    const place: Place = { start, line, lineEnd, lead, bodyStart, body, isTopLevel }
    const found = body === '' ? undefined : this.#detect(this, place)
    this.#detected.set(key, found)
    return found
  }

  fenceLines(): FenceLineSource {
    return {
      count: this.lineCount,
      line: (index) => this.lineText(index),
      openTail: (index) => this.isOpenTail(index),
      streaming: this.streaming,
    }
  }
}

function isSpace(text: string, at: number): boolean {
  const unit = text.charCodeAt(at)
  return unit <= 32 ? unit === 32 || (unit >= 9 && unit <= 13) : unit >= 160 && /\s/.test(text.charAt(at))
}
