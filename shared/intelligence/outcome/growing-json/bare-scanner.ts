import type { CodeFence } from '@quendal/rich-content/json-text/extract'
import { IncrementalJsonReader } from './json-reader'

type Span = Pick<CodeFence, 'fenceStart' | 'fenceEnd'>

/** A stretch between brackets, or one that is still open. */
export interface BareCandidate {
  readonly start: number
  readonly opener: '{' | '['
  /** Undefined while it is open. */
  end?: number
  raw: string
  readonly json: IncrementalJsonReader
}

/** A text in double quotes among prose. Brackets in it count for nothing. */
interface Quoted {
  readonly start: number
  end?: number
}

type Item = BareCandidate | Quoted

const isCandidate = (item: Item): item is BareCandidate => 'json' in item

const OPENERS = /["{[]/g
const STRING_MARKS = /["\\]/g
const CLOSERS = { '{': '}', '[': ']' } as const
const MARKS = { '{': /["{}]/g, '[': /["[\]]/g } as const

function nextMark(pattern: RegExp, text: string, from: number): number {
  pattern.lastIndex = from
  return pattern.exec(text)?.index ?? text.length
}

/** Finds JSON outside of code fences in a text that grows, and reads each character once. */
export class BareJsonScanner {
  /** In the order of the text. */
  readonly candidates: BareCandidate[] = []
  readonly #items: Item[] = []
  /** The text from `#position` on. */
  #queued = ''
  #position = 0
  #depth = 0
  #isInString = false
  #isEscaped = false
  #settledSeen = 0
  #suffixSeen: readonly Span[] = []

  push(text: string): void {
    this.#queued += text
  }

  /**
   * Reads what is queued. `settled` is a list that only grows. `whole` gives the text, which is only needed when a fence
   * turns out otherwise.
   */
  advance(settled: readonly Span[], suffix: readonly Span[], whole: () => string): void {
    const news = [...settled.slice(this.#settledSeen), ...suffix]
    this.#goBack(this.#firstChange(news), whole)
    this.#scan(news)
    this.#settledSeen = settled.length
    this.#suffixSeen = suffix
  }

  /** The first place at which the text is inside a fence now and wasn't before, or the other way round. */
  #firstChange(fences: readonly Span[]): number {
    const known = this.#suffixSeen
    const at = (span: Span | undefined, edge: keyof Span) => Math.min(span?.[edge] ?? Infinity, this.#position)
    for (let index = 0; index < Math.max(fences.length, known.length); index++) {
      const [now, before] = [fences[index], known[index]]
      for (const edge of ['fenceStart', 'fenceEnd'] as const) {
        if (at(now, edge) !== at(before, edge)) return Math.min(at(now, edge), at(before, edge))
      }
    }
    return this.#position
  }

  /** What began before the change stands, since fences count only where something begins. */
  #goBack(change: number, whole: () => string) {
    if (change >= this.#position) return
    while ((this.#items.at(-1)?.start ?? -1) >= change) {
      const dropped = this.#items.pop()
      if (dropped && isCandidate(dropped)) this.candidates.pop()
    }
    const last = this.#items.at(-1)
    if (last && last.end === undefined) return
    this.#isInString = false
    this.#isEscaped = false
    this.#position = Math.max(change, last?.end ?? 0)
    this.#queued = whole().slice(this.#position)
  }

  #scan(fences: readonly Span[]) {
    const text = this.#queued
    const offset = this.#position
    let fence = 0
    for (let at = 0; at < text.length; ) {
      const last = this.#items.at(-1)
      if (last && last.end === undefined) {
        at = isCandidate(last) ? this.#readCandidate(last, text, at) : this.#readString(text, at)
        const isOver = isCandidate(last) ? this.#depth === 0 : !this.#isInString
        if (isOver) last.end = offset + at
        continue
      }
      at = nextMark(OPENERS, text, at)
      if (at === text.length) break
      while ((fences[fence]?.fenceEnd ?? Number.POSITIVE_INFINITY) <= offset + at) fence++
      const around = fences[fence]
      if (around && around.fenceStart <= offset + at) at = around.fenceEnd - offset
      else this.#begin(text[at] ?? '', offset + at)
    }
    this.#position = offset + text.length
    this.#queued = ''
  }

  #begin(mark: string, start: number) {
    this.#isInString = false
    this.#isEscaped = false
    this.#depth = 0
    if (mark !== '{' && mark !== '[') {
      this.#items.push({ start })
      return
    }
    const candidate: BareCandidate = { start, opener: mark, raw: '', json: new IncrementalJsonReader() }
    this.#items.push(candidate)
    this.candidates.push(candidate)
  }

  /** Reads on in a string, or begins one. Answers where it ended, or the text did. */
  #readString(text: string, from: number): number {
    let at = from
    if (!this.#isInString) {
      this.#isInString = true
      at++
    }
    while (at < text.length) {
      if (this.#isEscaped) {
        this.#isEscaped = false
        at++
        continue
      }
      at = nextMark(STRING_MARKS, text, at)
      if (text[at] === '"') {
        this.#isInString = false
        return at + 1
      }
      if (at < text.length) this.#isEscaped = true
      at++
    }
    return text.length
  }

  /** Counts only brackets of the candidate's own kind. */
  #readCandidate(candidate: BareCandidate, text: string, from: number): number {
    const { opener, json } = candidate
    let at = from
    while (at < text.length) {
      if (this.#isInString) {
        at = this.#readString(text, at)
        continue
      }
      at = nextMark(MARKS[opener], text, at)
      if (at === text.length) break
      if (text[at] === '"') {
        at = this.#readString(text, at)
        continue
      }
      this.#depth += text[at] === CLOSERS[opener] ? -1 : 1
      at++
      if (this.#depth === 0) break
    }
    const read = text.slice(from, at)
    candidate.raw += read
    json.feed(read)
    return at
  }
}
