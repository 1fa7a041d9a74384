/** A date below a Gantt chart, and the line above it. */
const DATE = /(<g class="tick"[^>]*><line [^>]*>)<text x="([\d.]+)"[^>]*>([^<]*)<\/text>/g
/** About as wide as a digit of that size. */
const DIGIT = 6

/**
 * Leaves out dates that would run into the one before, or say the same. The renderer writes as many as fit a wide page, and
 * below a chart of a few days each several times.
 */
export function withFreeDates(svg: string): string {
  let last = 0
  let taken = Number.NEGATIVE_INFINITY
  let before = ''
  return svg.replace(DATE, (found, line: string, place: string, words: string) => {
    const x = Number(place)
    // A chart can have a second axis at its top, which begins at the left again.
    if (x < last) {
      taken = Number.NEGATIVE_INFINITY
      before = ''
    }
    last = x
    const isSame = words === before
    before = words
    const half = (words.length * DIGIT) / 2
    if (isSame || x - half < taken + DIGIT) return line
    taken = x + half
    return found
  })
}
