/**
 * Takes pieces out of a text, so that rules for the rest pass over them. In their place stand numbers between two marks.
 * A mark that the text itself holds is taken out too, or it would later be read as one of these.
 */
export class SetAside {
  readonly #mark: string
  readonly #pieces: string[] = []

  /** The mark is a character for private use. */
  constructor(mark: string) {
    this.#mark = mark
  }

  /** The text as the rules may have it. */
  open(text: string): string {
    return text.replaceAll(this.#mark, (mark) => this.take(mark))
  }

  /** What stands in the piece's place from now on. */
  take(piece: string): string {
    return `${this.#mark}${this.#pieces.push(piece) - 1}${this.#mark}`
  }

  /** The text with all its pieces, and with those that stand in them. */
  putBack(text: string): string {
    const places = new RegExp(`${this.#mark}(\\d+)${this.#mark}`, 'g')
    return text.replace(places, (_, index) => this.putBack(this.#pieces[Number(index)] ?? ''))
  }
}
