import { NO_VALUE } from '@quendal/kit/no-value'

export const isBlankText = (value: unknown): boolean =>
  typeof value === 'string' && ['', NO_VALUE].includes(value.trim())

/** Whether a cell with the value has nothing to say. A no and a zero have. */
export const isEmptyValue = (value: unknown): boolean =>
  value === null || value === undefined || isBlankText(value) || (Array.isArray(value) && value.length === 0)
