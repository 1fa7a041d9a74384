import { isPlainRecord } from '@quendal/kit/unknown-value'

// The functions in this folder run in framed pages. They travel there as text, so they can use nothing but their
// arguments: no import, no constant of their module.

function written(value: unknown): string {
  if (typeof value === 'function') return `(${value})`
  if (!isPlainRecord(value)) return JSON.stringify(value)
  return `{${Object.entries(value).map(([name, member]) => `${JSON.stringify(name)}:${written(member)}`)}}`
}

/**
 * A call of the function, as the text of a script element. The arguments are JSON or such functions themselves, or records
 * of both.
 */
export function scriptText<Args extends readonly unknown[]>(run: (...args: Args) => void, ...args: Args): string {
  // Either would end the element's script early, or keep it from ending.
  return `(${run})(${args.map(written).join(', ')})`.replaceAll(/<(?=\/?script|!--)/gi, '\\x3C')
}

export const scriptElement = (marker: string, text: string): string => `<script ${marker}="1">${text}</script>`
