import type { Range } from './ranges'

export interface BlockReplacement extends Range {
  readonly markdown: string
}

/**
 * The text with blocks of markdown in the place of some ranges, each set off by blank lines. One that begins before the
 * end of the last one is dropped. The text between them may be changed on the way.
 */
export function replaceWithBlocks(
  text: string,
  replacements: readonly BlockReplacement[],
  mapGap: (gap: string) => string = (gap) => gap,
): string {
  const written = new BlockText()
  let copied = 0
  for (const { start, end, markdown } of replacements.toSorted((one, other) => one.start - other.start)) {
    if (start < copied) continue
    written.addText(mapGap(text.slice(copied, start)))
    written.addBlock(markdown)
    copied = end
  }
  written.addText(mapGap(text.slice(copied)))
  return written.text
}

class BlockText {
  /** None is empty. */
  readonly #pieces: string[] = []
  #isBehindBlock = false

  get text(): string {
    return this.#pieces.join('')
  }

  addText(text: string): void {
    if (!this.#isBehindBlock) {
      if (text) this.#pieces.push(text)
      return
    }
    const rest = text.slice(/^[ \t\r]*/.exec(text)?.[0].length)
    if (!rest) return
    const lineFeeds = /^\n[ \t\r]*\n/.test(rest) ? '' : rest.startsWith('\n') ? '\n' : '\n\n'
    this.#pieces.push(lineFeeds + rest)
    this.#isBehindBlock = false
  }

  addBlock(markdown: string): void {
    this.#trimEnd()
    if (this.#pieces.length > 0) {
      const ending = this.#pieces.slice(-2).join('').slice(-2)
      if (!ending.endsWith('\n')) this.#pieces.push('\n\n')
      else if (ending !== '\n\n') this.#pieces.push('\n')
    }
    if (markdown) this.#pieces.push(markdown)
    this.#isBehindBlock = true
  }

  /** Takes away the blanks at the end of the last line. */
  #trimEnd() {
    for (let last = this.#pieces.pop(); last !== undefined; last = this.#pieces.pop()) {
      let end = last.length
      while (end > 0 && ' \t\r'.includes(last.charAt(end - 1))) end--
      if (end === 0) continue
      this.#pieces.push(last.slice(0, end))
      return
    }
  }
}
