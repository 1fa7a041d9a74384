/** The same numbers for the same seed. */
export function randomOf(seed: number): (below: number) => number {
  let state = seed
  return (below: number) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((state / 2 ** 32) * below)
  }
}
