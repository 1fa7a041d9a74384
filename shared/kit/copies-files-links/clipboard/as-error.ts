/** What was thrown, as an error. A thrown text becomes its message; anything else, the words. */
export function asError(thrown: unknown, words: string): Error {
  if (thrown instanceof Error) return thrown
  return new Error(typeof thrown === 'string' && thrown ? thrown : words)
}
