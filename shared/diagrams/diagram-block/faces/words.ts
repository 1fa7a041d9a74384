/** A text or a number of the diagram, as it is shown. Anything else says nothing. */
export const wordsIn = (value: unknown): string =>
  typeof value === 'string' ? value.trim() : typeof value === 'number' ? String(value) : ''
