// What a page may ask for. Drawn parts alone would bound nothing: four list methods inside each other take billions of
// steps, and a text that is joined to itself doubles each time.

const MOST_STEPS = 10_000_000
const LONGEST_TEXT = 1_000_000

/** So many characters are handled in the time of one step. */
const CHARACTERS_A_STEP = 64

/** Ends the whole drawing: the page is one note. */
export class PartsLimitError extends Error {
  override readonly name = 'PartsLimitError'
}

export class StepsLimitError extends Error {
  override readonly name = 'StepsLimitError'

  constructor() {
    super('This page takes too many steps to draw.')
  }
}

export class Work {
  #parts = 0
  #listed = 0
  #steps = 0

  constructor(private readonly mostParts: number) {}

  countPart(): void {
    if (++this.#parts > this.mostParts) this.#refuseParts()
  }

  /** What comes out of a list is no node of the file, and a list may hold itself many times over. */
  countListed(): void {
    if (++this.#listed > this.mostParts) this.#refuseParts()
  }

  #refuseParts(): never {
    throw new PartsLimitError(`This page draws more than ${this.mostParts} parts.`)
  }

  countSteps(steps: number): void {
    this.#steps += steps
    if (this.#steps > MOST_STEPS) throw new StepsLimitError()
  }

  refuseLongText(length: number): void {
    if (length > LONGEST_TEXT) throw new StepsLimitError()
  }

  /** To be asked before a text of this length is made or gone through. */
  countText(length: number): void {
    this.refuseLongText(length)
    if (length > CHARACTERS_A_STEP) this.countSteps(length / CHARACTERS_A_STEP)
  }
}

/** Whether nothing more of the page is drawn after this failure. The only `RangeError` that can come is a full stack. */
export function endsDrawing(failure: unknown): boolean {
  return failure instanceof PartsLimitError || failure instanceof StepsLimitError || failure instanceof RangeError
}
