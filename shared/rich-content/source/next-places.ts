/**
 * Where needles stand in a text that is read from its start to its end. Each search goes on from the last one, so a needle
 * that doesn't come again is looked for only once.
 */
export class NextPlaces {
  readonly #text: string
  readonly #found = new Map<string, number>()

  constructor(text: string) {
    this.#text = text
  }

  /** The first place at or after the offset, the text's length when there is none. No offset lies before the last one. */
  of(needle: string, from: number): number {
    const known = this.#found.get(needle) ?? -1
    if (known >= from) return known
    const at = this.#text.indexOf(needle, from)
    const place = at === -1 ? this.#text.length : at
    this.#found.set(needle, place)
    return place
  }
}
