/** The first of so many places that isn't before what is looked for; their number when all are. */
export function bisect(length: number, isBefore: (index: number) => boolean): number {
  let low = 0
  let high = length
  while (low < high) {
    const middle = (low + high) >> 1
    if (isBefore(middle)) low = middle + 1
    else high = middle
  }
  return low
}

/** Where in this rising list the first number at or above the limit stands; the list's length when there is none. */
export const indexFrom = (rising: ArrayLike<number>, limit: number): number =>
  bisect(rising.length, (index) => (rising[index] ?? 0) < limit)
