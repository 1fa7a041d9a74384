const MARKS = /["\\{}[\]]/g

/** Tells whether all brackets of a growing text have closed. Each character is looked at once. */
export class ClosedBrackets {
  #text = ''
  #depth = 0
  #isInString = false
  #readTo = 0

  take(text: string): boolean {
    if (!text.startsWith(this.#text)) {
      this.#depth = 0
      this.#isInString = false
      this.#readTo = 0
    }
    this.#text = text
    MARKS.lastIndex = this.#readTo
    this.#readTo = text.length
    for (let mark = MARKS.exec(text); mark; mark = MARKS.exec(text)) {
      const [sign] = mark
      if (sign === '\\') {
        // The escaped character may not have arrived yet.
        MARKS.lastIndex = mark.index + 2
        this.#readTo = Math.max(text.length, MARKS.lastIndex)
      } else if (sign === '"') this.#isInString = !this.#isInString
      else if (!this.#isInString) this.#depth += sign === '{' || sign === '[' ? 1 : -1
    }
    return this.#depth <= 0 && !this.#isInString && text.trim() !== ''
  }
}
