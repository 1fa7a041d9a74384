import { type Construct, rewrite } from './construct'

// Markers are characters of the private use area, which no rule takes for a word or a blank.
const OPEN = '\uE000'
const CLOSE = '\uE001'
const REFERENCES = /\uE000(\d+)\uE001/g

/** Stands where an id was, until the gap is closed. */
export const ID_GAP = '\uE002'

export function withoutMarkers(text: string): string {
  return text.replace(/[\uE000-\uE002]/g, '')
}

/** Holds the pieces of a text that no rule may touch. In the text a numbered reference stands for each. */
export class Shelf {
  readonly #pieces: { readonly text: string; readonly final: boolean }[] = []

  setAside(text: string, constructs: readonly Construct[]): string {
    return constructs.reduce((rest, each) => rewrite(rest, each, ([piece]) => this.#hold(piece, false)), text)
  }

  /** The reference for words that are done: they stay on the shelf through all passes. */
  holdToTheEnd(words: string): string {
    return this.#hold(words, true)
  }

  /** Puts all pieces back but those that are held to the end. */
  putBack(text: string): string {
    return this.#restore(text, false)
  }

  putBackAll(text: string): string {
    return this.#restore(text, true)
  }

  #hold(text: string, final: boolean): string {
    return OPEN + (this.#pieces.push({ text, final }) - 1) + CLOSE
  }

  #restore(text: string, all: boolean): string {
    return text.replace(REFERENCES, (reference, index: string) => {
      const piece = this.#pieces[Number(index)]
      if (!piece) return ''
      // A piece can hold earlier ones, as a quotation holds an e-mail address.
      return piece.final && !all ? reference : this.#restore(piece.text, all)
    })
  }
}
