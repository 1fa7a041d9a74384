import { fieldOf } from '../values/unknown-value'

/** Whether the person called it off. "AbortedError" is the name of our own error for that. */
export function isAbort(value: unknown): boolean {
  const name = fieldOf(value, 'name')
  return name === 'AbortError' || name === 'AbortedError'
}
