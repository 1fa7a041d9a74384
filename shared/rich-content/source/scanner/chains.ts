/**
 * A row in which each place points to a later one. Finds in a few steps where, on the way from a place to the end,
 * something begins to hold that then goes on holding.
 */
export class Chains {
  readonly #next: Int32Array
  /** A place further on the way, chosen so that jumps and steps together reach any place soon. */
  readonly #jump: Int32Array

  constructor(next: Int32Array) {
    const { length } = next
    const jump = new Int32Array(length + 1).fill(length)
    const stepsLeft = new Int32Array(length + 1)
    const of = (list: Int32Array, index: number) => list[index] ?? 0
    for (let index = length - 1; index >= 0; index--) {
      const step = of(next, index)
      const far = of(jump, step)
      stepsLeft[index] = of(stepsLeft, step) + 1
      const isEven = of(stepsLeft, step) - of(stepsLeft, far) === of(stepsLeft, far) - of(stepsLeft, of(jump, far))
      jump[index] = isEven ? of(jump, far) : step
    }
    this.#next = next
    this.#jump = jump
  }

  /** The first such place; the row's length when there is none. */
  find(start: number, holds: (place: number) => boolean): number {
    const end = this.#next.length
    let place = start
    while (place < end && !holds(place)) {
      const far = this.#jump[place] ?? end
      place = far < end && !holds(far) ? far : (this.#next[place] ?? end)
    }
    return place
  }
}
