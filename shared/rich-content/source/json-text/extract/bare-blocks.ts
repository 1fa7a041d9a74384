import { JsonReader } from '../reader/json-reader'
import { BRACKETS_ALONE } from '../reader/rules'
import type { CodeFence } from './fences'

type Span = Pick<CodeFence, 'fenceStart' | 'fenceEnd'>

/** A stretch between brackets, which may be JSON. */
export interface BareBlock {
  readonly start: number
  /** Right behind its last character; undefined while it is open. */
  readonly end?: number
}

interface Item {
  readonly start: number
  /** A bracket, or the quote before a text among prose, whose brackets count for nothing. */
  readonly opener: string
  end?: number
}

const OPENERS = /["{[]/g
const CLOSERS: Readonly<Record<string, string>> = { '{': '}', '[': ']', '"': '"' }

/** Finds the blocks outside of code fences in a text that may still grow, and reads each character once. */
export class BareBlocks {
  /** In the order of the text. */
  readonly found: BareBlock[] = []
  readonly #onText: (block: BareBlock, text: string) => void
  /** The blocks, and the quoted texts between them. */
  readonly #items: Item[] = []
  /** The text from `#position` on. */
  #queued = ''
  #position = 0
  /** Reads on in the last item. */
  #marks = new JsonReader(BRACKETS_ALONE)
  #depth = 0
  #settledSeen = 0
  #suffixSeen: readonly Span[] = []

  /** The listener gets the text of each block, piece by piece. */
  constructor(onText: (block: BareBlock, text: string) => void = () => {}) {
    this.#onText = onText
  }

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

  /** From where on other stretches of the text lie in fences than before. */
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
      if (this.#items.pop() === this.found.at(-1)) this.found.pop()
    }
    const last = this.#items.at(-1)
    if (last && last.end === undefined) return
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
        at = this.#readOn(last, text, at)
        continue
      }
      OPENERS.lastIndex = at
      const opener = OPENERS.exec(text)
      if (!opener) break
      at = opener.index
      while ((fences[fence]?.fenceEnd ?? Number.POSITIVE_INFINITY) <= offset + at) fence++
      const around = fences[fence]
      if (around && around.fenceStart <= offset + at) at = around.fenceEnd - offset
      else this.#begin(opener[0], offset + at)
    }
    this.#position = offset + text.length
    this.#queued = ''
  }

  #begin(opener: string, start: number) {
    const item: Item = { start, opener }
    this.#items.push(item)
    if (opener !== '"') this.found.push(item)
    this.#marks = new JsonReader(BRACKETS_ALONE)
    this.#depth = 0
  }

  /** Reads to the item's end, or the text's. Only brackets of the item's own kind count. */
  #readOn(item: Item, text: string, from: number): number {
    const marks = this.#marks
    let at = from
    while (at < text.length && item.end === undefined) {
      at = marks.read(text, at)
      if (!marks.token) break
      const sign = text.charAt(at - 1)
      if (sign === item.opener) this.#depth++
      if (sign === CLOSERS[item.opener]) this.#depth--
      if (this.#depth === 0) item.end = this.#position + at
    }
    if (item.opener !== '"') this.#onText(item, text.slice(from, at))
    return at
  }
}

/** The blocks of a text that is whole. The last one may be open. */
export function findBareBlocks(text: string, fences: readonly Span[] = []): readonly BareBlock[] {
  const blocks = new BareBlocks()
  blocks.push(text)
  blocks.advance(fences, [], () => text)
  return blocks.found
}
