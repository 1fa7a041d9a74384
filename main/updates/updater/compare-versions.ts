const DIGITS = /^\d+$/

/** Sorts dotted versions: 1.10 is above 1.9, and 1.2 equals 1.2.0. A part that is not a number compares as text. */
export function compareVersions(a: string, b: string): number {
  const left = a.split('.')
  const right = b.split('.')
  for (let index = 0; index < Math.max(left.length, right.length); index++) {
    const order = compareParts(left[index] ?? '0', right[index] ?? '0')
    if (order !== 0) return order
  }
  return 0
}

function compareParts(a: string, b: string): number {
  if (DIGITS.test(a) && DIGITS.test(b)) return Math.sign(Number(a) - Number(b))
  if (a === b) return 0
  return a < b ? -1 : 1
}
