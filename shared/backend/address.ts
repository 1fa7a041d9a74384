/*
 * Builds the path and the query string of a request from an operation's template and arguments. A
 * path parameter must have a value, while absent query values drop out.
 */
import { ownValue } from '@quendal/kit/own-value'
import type { ApiArguments } from './operation'

export function fillPath(template: string, parameters: ApiArguments['path'] = {}): string {
  const path = template.replace(/\{([^{}]+)\}/g, (_, name: string) => {
    // Null, undefined and "" all count as missing; 0 passes as "0".
    const value = String(ownValue(parameters, name) ?? '')
    if (value === '') throw new TypeError(`Missing path parameter "${name}" for ${template}`)
    return encodeURIComponent(value)
  })
  // Encoding does not help here: an address reads "%2E%2E" as a step up as well, which leads to another endpoint.
  if (path.split('/').some((segment) => segment === '.' || segment === '..')) {
    throw new TypeError(`A path parameter cannot be "." or ".." in ${template}`)
  }
  return path
}

export function queryString(query: ApiArguments['query'] = {}): string {
  // One level of array is opened: `ids: [1, null, 2]` gives `ids=1&ids=2`. Objects are written as
  // JSON, and false or "" is kept.
  const pairs = Object.entries(query).flatMap(([name, given]) =>
    [given]
      .flat()
      .filter((value) => value !== null && value !== undefined)
      .map((value) => (typeof value === 'object' ? JSON.stringify(value) : String(value)))
      .map((text) => `${encodeURIComponent(name)}=${encodeURIComponent(text)}`),
  )
  return pairs.length > 0 ? `?${pairs.join('&')}` : ''
}
