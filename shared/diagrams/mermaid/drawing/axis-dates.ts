/** A date below a Gantt chart, and the line above it. */
const DATE = /(<g class="tick"[^>]*><line [^>]*>)<text x="([\d.]+)"[^>]*>([^<]*)<\/text>/g
/** About as wide as a digit of that size. */
const DIGIT = 6

/** Leaves out dates that would run into the one before. The renderer writes as many as fit a wide page. */
export function withFreeDates(svg: string): string {
  let taken = Number.NEGATIVE_INFINITY
  return svg.replace(DATE, (found, line: string, x: string, words: string) => {
    const half = (words.length * DIGIT) / 2
    if (Number(x) - half < taken + DIGIT) return line
    taken = Number(x) + half
    return found
  })
}
