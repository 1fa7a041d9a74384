/** Long work that stops now and then, so that whoever runs it can let the page draw. */
export type Slices<Result> = Generator<void, Result, void>

export const TOKENS_OF_A_SLICE = 8_192

export function atOnce<Result>(work: Slices<Result>): Result {
  while (true) {
    const step = work.next()
    if (step.done) return step.value
  }
}
