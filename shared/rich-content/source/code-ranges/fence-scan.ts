import { itemIndentOf, leadingSpacesOf, quoteMarkersOf } from './containers'
import { FenceCloses } from './fence-closes'
import { type FenceClose, type FenceLineSource, type FenceOpener, findFenceClose, parseFenceOpener } from './fences'
import { linesOf } from './lines'

interface Fence {
  readonly start: number
  readonly end: number
  readonly openerLine: number
  readonly lastLine: number
  readonly closed: boolean
  readonly opener: FenceOpener
}

interface FenceScan {
  readonly fences: readonly Fence[]
  /** The stretches of lines outside of fences that are not blank, each with its last line feed. */
  readonly paragraphs: readonly { readonly start: number; readonly end: number }[]
  /** A fence that nothing closes reaches the last line. */
  readonly endsInFence: boolean
  /** Where the paragraph starts that the next characters would still join; -1 when there is none. */
  readonly pendingParagraph: number
}

export const scanFences = (text: string): FenceScan => new FenceScanner(text)

class FenceScanner implements FenceScan {
  readonly fences: Fence[] = []
  readonly paragraphs: { start: number; end: number }[] = []
  endsInFence = false
  pendingParagraph = -1
  readonly #text: string
  readonly #starts: readonly number[]
  readonly #ends: readonly number[]
  /** Where fences close, by the number of quotes that they stand in, for as far as those quotes reach. */
  readonly #closes = new Map<number, FenceCloses>()

  constructor(text: string) {
    this.#text = text
    const { starts, ends } = linesOf(text)
    this.#starts = starts
    this.#ends = ends
    this.#readTopLevel()
  }

  /**
   * Fences in backticks that stand on lines of their own come first, whatever their indentation. Between them lie the
   * others, and none of those reaches past the next one of the first kind.
   */
  #readTopLevel() {
    const { length } = this.#starts
    let closes: FenceCloses | undefined
    let unread = 0
    for (let index = 0; index < length; index++) {
      const opener = parseFenceOpener(this.#line(index))
      if (opener?.char !== '`') continue
      this.#readContainers(unread, index)
      closes ??= new FenceCloses({ count: length, line: (other) => this.#line(other) }, index)
      index = this.#addFence(index, opener, closes.closeOf(index, opener))
      unread = index + 1
    }
    this.#readContainers(unread, length)
  }

  /** Finds the paragraphs and the fences in tildes, quotes and list items among these lines. */
  #readContainers(from: number, to: number) {
    this.#closes.clear()
    let quotes = 0
    let items: number[] = []
    let paragraph = -1
    const endParagraph = (line: number) => {
      if (paragraph !== -1) this.paragraphs.push({ start: paragraph, end: this.#startOf(line) })
      paragraph = -1
    }
    for (let index = from; index < to; index++) {
      const line = this.#line(index)
      const markers = quoteMarkersOf(line)
      if (markers.count !== quotes) items = []
      quotes = markers.count
      const content = line.slice(markers.length)
      if (!/\S/.test(content)) {
        endParagraph(index)
        // Behind a last line feed the paragraph may still go on.
        if (line !== '' || index < this.#starts.length - 1) this.pendingParagraph = -1
        continue
      }

      const indent = leadingSpacesOf(content)
      while ((items.at(-1) ?? 0) > indent) items.pop()
      const ownItem = itemIndentOf(content)
      if (ownItem !== undefined) items.push(ownItem)
      const item = items.at(-1) ?? 0
      const opener = parseFenceOpener(content.slice(ownItem ?? Math.min(indent, item)))
      if (opener) {
        endParagraph(index)
        index = this.#addFence(index, opener, this.#closeInContainers(index, opener, quotes, item, to))
      } else {
        if (paragraph === -1) paragraph = this.#startOf(index)
        if (this.pendingParagraph === -1) this.pendingParagraph = this.#startOf(index)
      }
    }
    endParagraph(to)
  }

  #closeInContainers(index: number, opener: FenceOpener, quotes: number, item: number, to: number): FenceClose {
    const inQuotes: FenceLineSource = {
      count: to,
      line: (other) => {
        const line = this.#line(other)
        const { count, length } = quoteMarkersOf(line, quotes)
        return count < quotes ? null : line.slice(length)
      },
    }
    if (opener.char === '~') {
      const inItem = (line: string | null) => {
        if (!line || !/\S/.test(line)) return line?.slice(item) ?? null
        return leadingSpacesOf(line) < item ? null : line.slice(item)
      }
      return findFenceClose({ count: to, line: (other) => inItem(inQuotes.line(other)) }, index, opener)
    }
    let closes = this.#closes.get(quotes)
    if (!closes || closes.end <= index) {
      closes = new FenceCloses(inQuotes, index)
      this.#closes.set(quotes, closes)
    }
    return closes.closeOf(index, opener)
  }

  #addFence(openerLine: number, opener: FenceOpener, { line: lastLine, closed }: FenceClose): number {
    this.fences.push({
      start: this.#startOf(openerLine),
      end: this.#ends[lastLine] ?? this.#text.length,
      openerLine,
      lastLine,
      closed,
      opener,
    })
    this.pendingParagraph = -1
    this.endsInFence = !closed && lastLine === this.#starts.length - 1
    return lastLine
  }

  #line(index: number): string {
    return this.#text.slice(this.#starts[index], this.#ends[index])
  }

  #startOf(line: number): number {
    return this.#starts[line] ?? this.#text.length
  }
}
