import { stringOrEmpty } from '@quendal/kit/unknown-value'

/** The trimmed text; null for a blank one and for anything else. */
export const textOrNull = (value: unknown): string | null => stringOrEmpty(value).trim() || null

/** The address when it is a secure one. */
export const httpsOrNull = (value: unknown): string | null =>
  typeof value === 'string' && /^https:\/\//i.test(value) ? value : null

/** The text as it stands in an address. One that is cut inside a character would throw. */
export const addressPart = (text: string): string => encodeURIComponent(text.toWellFormed())

/** Two labels are alike when these are equal. */
export const normalizeLabel = (label: string): string => label.trim().toLowerCase().replace(/\s+/g, ' ')
