import { stringOrEmpty } from '@quendal/kit/unknown-value'

/** The trimmed text; null for a blank one and for anything else. */
export const textOrNull = (value: unknown): string | null => stringOrEmpty(value).trim() || null

/** The address when it is a secure one. */
export const httpsOrNull = (value: unknown): string | null =>
  typeof value === 'string' && /^https:\/\//i.test(value) ? value : null

/** Two labels are alike when these are equal. */
export const normalizeLabel = (label: string): string => label.trim().toLowerCase().replace(/\s+/g, ' ')
