import { BacktickRunIndex, parseFenceOpener } from '../code-ranges'
import { isEscaped } from '../code-ranges/escapes'
import { FenceCloses } from '../code-ranges/fence-closes'
import { indexFrom } from '../code-ranges/positions'
import { parseXmlTag } from '../xml-tag'
import type { SourceScanner } from './scanner'

const NONE = -1
const TAG_NAME = /<([A-Za-z][\w-]*)/y

/** Something that a reader of tags stops at. */
interface Stop {
  readonly at: number
  /** Where it reads on. Tags in between, as in a comment, don't count. */
  readonly after: number
  readonly name?: string
  /** By how much a tag changes the depth. One that doesn't read, as with a value without quotes, has none. */
  readonly turn?: -1 | 0 | 1
}

/**
 * Where elements end, for any number of them: what an `XmlDepthTracker` answers that begins at the element. A text can
 * hold an unclosed one on every line, and each tracker would read to the end.
 *
 * Readers that begin at different places may disagree for long about what is code, so their ways form a tree: each stop
 * has one that comes next, and all end at the end of the text. The tree is walked from there, with the last tag of each
 * name at hand, so every tag finds the next one of its name on its own way.
 */
export class ElementEnds {
  readonly #stops: readonly Stop[]
  readonly #places: readonly number[]
  /** For each tag, which one first leaves the depth as it was before it. */
  readonly #ends: Int32Array

  constructor(scanner: SourceScanner) {
    this.#stops = stopsIn(scanner)
    scanner.tick(scanner.text.length)
    const { length } = this.#stops
    this.#places = this.#stops.map(({ at }) => at)
    const firstChild = new Int32Array(length + 1).fill(NONE)
    const sibling = new Int32Array(length + 1).fill(NONE)
    for (const [index, { after }] of this.#stops.entries()) {
      const next = indexFrom(this.#places, after)
      sibling[index] = firstChild[next] ?? NONE
      firstChild[next] = index
    }

    this.#ends = new Int32Array(length + 1).fill(NONE)
    /** The next tag of the same name. */
    const following = new Int32Array(length + 1).fill(length)
    /** The first tag, from this one on, that leaves the depth lower or higher than it was before this one. */
    const falls = new Int32Array(length + 1).fill(length)
    const rises = new Int32Array(length + 1).fill(length)
    const of = (list: Int32Array, index: number) => list[index] ?? length
    const nearest = new Map<string, number>()

    const enter = (index: number, name: string, turn: Stop['turn']) => {
      const next = nearest.get(name) ?? length
      following[index] = next
      const [sameWay, otherWay] = turn === -1 ? [falls, rises] : [rises, falls]
      if (turn) {
        const back = of(otherWay, next)
        sameWay[index] = index
        otherWay[index] = of(otherWay, of(following, back))
        this.#ends[index] = back
      } else {
        falls[index] = of(falls, next)
        rises[index] = of(rises, next)
        this.#ends[index] = turn === 0 ? index : (this.#ends[next] ?? NONE)
      }
      nearest.set(name, index)
    }

    // Each stop is put on the list twice: as it is for when the walk enters it, and with its bits inverted for when it
    // leaves.
    const open = [length]
    for (let index = open.pop(); index !== undefined; index = open.pop()) {
      const { name, turn } = this.#stops[index < 0 ? ~index : index] ?? {}
      if (index < 0) {
        if (name !== undefined) nearest.set(name, of(following, ~index))
        continue
      }
      if (name !== undefined) enter(index, name, turn)
      open.push(~index)
      for (let child = firstChild[index] ?? NONE; child !== NONE; child = sibling[child] ?? NONE) open.push(child)
    }
  }

  /** Right behind the tag that ends the element whose tag stands at the offset; -1 when none does. */
  endOf(at: number): number {
    const index = indexFrom(this.#places, at)
    const end = this.#places[index] === at ? (this.#ends[index] ?? NONE) : NONE
    return this.#stops[end]?.after ?? NONE
  }
}

function stopsIn(scanner: SourceScanner): Stop[] {
  const { text } = scanner
  const runs = new BacktickRunIndex(text)
  const fences = new FenceCloses({ ...scanner.fenceLines(), openTail: () => false, streaming: true })
  const behind = (terminator: string, from: number) => {
    const at = scanner.next(terminator, from)
    return at === -1 ? text.length : at + terminator.length
  }
  const stops: Stop[] = []
  for (let line = 0; line < scanner.lineCount; line++) {
    const start = scanner.lineStart(line)
    const content = scanner.lineText(line)
    const opener = parseFenceOpener(content)
    if (opener) {
      const close = fences.closeOf(line, opener)
      stops.push({ at: start, after: close.closed ? scanner.lineEnd(close.line) : text.length })
    }
    for (const { index, 0: mark } of content.matchAll(/<(?:!--|!\[CDATA\[)?|(?<!`)`+/g)) {
      const at = start + index
      if (mark === '<!--') stops.push({ at, after: behind('-->', at + mark.length) })
      else if (mark === '<![CDATA[') stops.push({ at, after: behind(']]>', at + mark.length) })
      else if (mark === '<') stops.push(...tagStop(content, index, start))
      else {
        const escaped = isEscaped(content, index) ? 1 : 0
        const ticks = mark.length - escaped
        const closer = ticks === 0 ? -1 : runs.next(ticks, at + mark.length)
        if (ticks > 0) stops.push({ at: at + escaped, after: closer === -1 ? text.length : closer + ticks })
      }
    }
  }
  return stops
}

function tagStop(content: string, index: number, lineStart: number): Stop[] {
  const at = lineStart + index
  const tag = parseXmlTag(content, index)
  if (tag) {
    const turn = tag.isClosing ? -1 : tag.isSelfClosing ? 0 : 1
    return [{ at, after: at + tag.raw.length, name: tag.tagName, turn }]
  }
  TAG_NAME.lastIndex = index
  const name = TAG_NAME.exec(content)?.[1]
  return name === undefined ? [] : [{ at, after: at + 1, name }]
}
