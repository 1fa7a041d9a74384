import { isFiniteNumber } from '@quendal/kit/unknown-value'

/** What a field of a value shows: a text, or a number as text. Other values show nothing. */
export const shownText = (value: unknown): string =>
  typeof value === 'string' ? value : isFiniteNumber(value) ? String(value) : ''
