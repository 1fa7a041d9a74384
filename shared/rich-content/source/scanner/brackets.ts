import { isEscaped } from '../code-ranges/escapes'
import { indexFrom } from '../code-ranges/positions'
import { Chains } from './chains'

const NONE = -1
const OPENERS: Readonly<Record<string, string>> = { '}': '{', ']': '[' }

/**
 * How the brackets of a text pair, passing over what stands in double quotes. A search may begin anywhere, also inside
 * what another one took for quoted. So the table is made from the end: for each bracket and quote it says what a search
 * would find that begins right there.
 */
export class Brackets {
  readonly #places: readonly number[]
  /** Where the bracket is closed that stands at each place. */
  readonly #closers: Int32Array
  /** From each place to the end of its line: how many more braces open than close. */
  readonly #nets: Int32Array
  readonly #lineStarts: readonly number[]
  #sums: { readonly before: Int32Array; readonly lower: Chains } | undefined

  constructor(text: string, lineStarts: readonly number[]) {
    const places: number[] = []
    for (let at = 0; at < text.length; at++) if ('{}[]"'.includes(text.charAt(at))) places.push(at)
    this.#places = places
    this.#lineStarts = lineStarts
    this.#closers = new Int32Array(places.length).fill(NONE)
    this.#nets = new Int32Array(places.length + 1)

    /** The first closing bracket that a search from each place meets without its opener. */
    const unmatched = new Int32Array(places.length + 1).fill(NONE)
    const charAt = (index: number) => text[places[index] ?? text.length] ?? ''
    /** The next quote that closes a quoted text. A backslash escapes it, unless another one escapes that. */
    let quote = NONE
    let line = lineStarts.length - 1
    /** The first place behind the line. */
    let lineEnd = places.length
    for (let index = places.length - 1; index >= 0; index--) {
      const at = places[index] ?? 0
      while ((lineStarts[line] ?? 0) > at) {
        line--
        lineEnd = index + 1
      }
      const char = charAt(index)
      const netAt = (other: number) => (other < lineEnd ? (this.#nets[other] ?? 0) : 0)
      if (char === '"') {
        unmatched[index] = quote === NONE ? NONE : (unmatched[quote + 1] ?? NONE)
        this.#nets[index] = quote === NONE || quote >= lineEnd ? 0 : netAt(quote + 1)
        if (!isEscaped(text, at)) quote = index
        continue
      }
      this.#nets[index] = netAt(index + 1) + (char === '{' ? 1 : char === '}' ? -1 : 0)
      if (char in OPENERS) {
        unmatched[index] = index
        continue
      }
      const closer = unmatched[index + 1] ?? NONE
      if (closer === NONE || OPENERS[charAt(closer)] !== char) continue
      this.#closers[index] = closer
      unmatched[index] = unmatched[closer + 1] ?? NONE
    }
  }

  /** Right behind the bracket that closes the one at the offset; -1 when none does. */
  endOf(at: number): number {
    const closer = this.#closers[indexFrom(this.#places, at)] ?? NONE
    return closer === NONE ? NONE : (this.#places[closer] ?? NONE) + 1
  }

  /**
   * The first line, from this one on, at whose end all braces are closed that were opened since the offset; -1 when
   * there is none. Here no quoted text reaches into the next line.
   */
  balancedLine(line: number, from: number): number {
    this.#sums ??= this.#sumUp()
    const { before, lower } = this.#sums
    const limit = (before[line + 1] ?? 0) - this.#netFrom(line, from)
    const found = lower.find(line + 1, (below) => (before[below] ?? 0) <= limit)
    return found < before.length ? found - 1 : NONE
  }

  /** How many braces are open before each line and at the end, and for each of these where the next lower number is. */
  #sumUp() {
    const before = new Int32Array(this.#lineStarts.length + 1)
    for (const [line, start] of this.#lineStarts.entries()) {
      before[line + 1] = (before[line] ?? 0) + this.#netFrom(line, start)
    }
    const next = new Int32Array(before.length)
    for (let line = before.length - 1; line >= 0; line--) {
      let lower = line + 1
      while (lower < before.length && (before[lower] ?? 0) >= (before[line] ?? 0)) lower = next[lower] ?? before.length
      next[line] = lower
    }
    return { before, lower: new Chains(next) }
  }

  #netFrom(line: number, from: number): number {
    const index = indexFrom(this.#places, from)
    const isOnLine =
      (this.#places[index] ?? Number.POSITIVE_INFINITY) < (this.#lineStarts[line + 1] ?? Number.POSITIVE_INFINITY)
    return isOnLine ? (this.#nets[index] ?? 0) : 0
  }
}
