/** A date below a Gantt chart, and the line above it. */
const DATE = /(<g class="tick"[^>]*><line [^>]*>)<text x="([\d.]+)"[^>]*>([^<]*)<\/text>/g
/** About as wide as a digit of that size. */
const DIGIT = 6

/** Leaves out dates that would run into the one before. The renderer writes as many as fit a wide page. */
export function withFreeDates(svg: string): string {
  let last = 0
  let taken = Number.NEGATIVE_INFINITY
  return svg.replace(DATE, (found, line: string, place: string, words: string) => {
    const x = Number(place)
    // A chart can have a second axis at its top, which begins at the left again.
    if (x < last) taken = Number.NEGATIVE_INFINITY
    last = x
    const half = (words.length * DIGIT) / 2
    if (x - half < taken + DIGIT) return line
    taken = x + half
    return found
  })
}
