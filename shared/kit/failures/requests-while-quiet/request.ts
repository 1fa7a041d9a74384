import { fieldOf, textFieldOf } from '../../values/unknown-value'

/** The address of what is handed to `fetch`: a text, an address object or a request. */
export function targetOf(input: unknown): string {
  if (typeof input === 'string') return input
  return input instanceof URL ? input.href : textFieldOf(input, 'url')
}

function lookUp(headers: unknown, name: string): string | null {
  if (typeof headers !== 'object' || headers === null) return null
  if ('get' in headers && typeof headers.get === 'function') return headers.get(name) || null
  const pairs: unknown[][] = Array.isArray(headers) ? headers : Object.entries(headers)
  const pair = pairs.find(([key]) => String(key).toLowerCase() === name)
  return pair ? String(pair[1]) : null
}

/** A header of the options, else of the request itself. `name` is in lower case. */
export function headerValue(input: unknown, init: unknown, name: string): string | null {
  return lookUp(fieldOf(init, 'headers'), name) ?? lookUp(fieldOf(input, 'headers'), name)
}
