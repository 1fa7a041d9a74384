// FNV-1a, taken over UTF-16 units. Stored envelopes hold fingerprints, so their form stays.
const OFFSET_BASIS = 2_166_136_261
const PRIME = 16_777_619

/** Takes a text in pieces, and knows the fingerprint of what has come so far. */
export class Fingerprinter {
  #length = 0
  #first = OFFSET_BASIS
  #second = PRIME

  push(piece: string): void {
    for (let at = 0; at < piece.length; at++) {
      const unit = piece.charCodeAt(at)
      this.#first = Math.imul(this.#first ^ unit, PRIME)
      this.#second = Math.imul(this.#second ^ unit, PRIME)
    }
    this.#length += piece.length
  }

  current(): string {
    const [length, first, second] = [this.#length, this.#first >>> 0, this.#second >>> 0].map((part) =>
      part.toString(36),
    )
    return `${length}-${first}${second}`
  }
}

/** Identifies a text, however long it is. */
export function irFingerprint(text: string): string {
  const fingerprinter = new Fingerprinter()
  fingerprinter.push(text)
  return fingerprinter.current()
}
