const LONGEST_CARRY = 200

const BEGUN =
  /^<\/?(?:t(?:h(?:i(?:n(?:k(?:i(?:ng?)?)?)?)?)?)?|r(?:e(?:a(?:s(?:o(?:n(?:i(?:ng?)?)?)?)?)?)?)?|(?:thinking|think|reasoning)\s[^>]*)?$/i
const TAGS = /<(\/?)(?:thinking|think|reasoning)\b[^>]*>/gi

/** Tells of each piece of an arriving text whether it holds words of the answer, and not of thinking alone. */
export class AnswerTracker {
  #isInside = false
  /** The beginning of a tag, which the next piece may complete. */
  #carry = ''

  holdsAnswer(delta: string): boolean {
    const joined = this.#carry + delta
    const last = joined.lastIndexOf('<')
    const rest = last === -1 ? '' : joined.slice(last)
    const isBegun = rest !== '' && rest.length <= LONGEST_CARRY && !rest.includes('>') && BEGUN.test(rest)
    this.#carry = isBegun ? rest : ''
    const text = isBegun ? joined.slice(0, last) : joined

    let holdsAnswer = false
    let readTo = 0
    const read = (end: number) => {
      if (!this.#isInside && text.slice(readTo, end).trim() !== '') holdsAnswer = true
    }
    for (const { index, 0: tag, 1: slash } of text.matchAll(TAGS)) {
      read(index)
      readTo = index + tag.length
      this.#isInside = slash === ''
    }
    read(text.length)
    return holdsAnswer
  }

  /** Begins anew, as if this text had just come. */
  restart(text: string): void {
    this.#isInside = false
    this.#carry = ''
    this.holdsAnswer(text)
  }
}
