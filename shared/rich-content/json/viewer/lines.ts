/** More of a text than a screen shows, and little enough to be drawn at once, even as a single line. */
export const BEGINNING_CHARS = 50_000

export function countLines(text: string): number {
  let count = 1
  for (let at = text.indexOf('\n'); at >= 0; at = text.indexOf('\n', at + 1)) count++
  return count
}

/** The text's beginning, at most so many lines; the text itself when it has no more. */
export function firstLines(text: string, count: number): string {
  let end = -1
  for (let line = 0; line < count; line++) {
    end = text.indexOf('\n', end + 1)
    if (end < 0) return text
  }
  return text.slice(0, end)
}

/** Above this length a line is always wrapped: nobody finds anything in one that is kilometres long. */
const LONGEST_UNWRAPPED = 10_000

export function hasLongLine(text: string): boolean {
  let start = 0
  while (text.length - start > LONGEST_UNWRAPPED) {
    const end = text.lastIndexOf('\n', start + LONGEST_UNWRAPPED)
    if (end < start) return true
    start = end + 1
  }
  return false
}
