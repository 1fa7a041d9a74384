import { ownValue } from '@quendal/kit/own-value'
import { isRecord, textOf } from '@quendal/kit/unknown-value'

/** A name in braces, which the action's input fills. */
const PLACEHOLDER = /\{([A-Za-z_]\w*)\}/g
const WHOLE = /^\{[A-Za-z_]\w*\}$/

export const hasPlaceholder = (target: string): boolean => target.search(PLACEHOLDER) !== -1

type FilledTarget = { readonly text: string } | { readonly missing: readonly string[] }

function wordOf(input: unknown, name: string): string {
  const value = isRecord(input) ? ownValue(input, name) : undefined
  return ['string', 'number', 'boolean', 'bigint'].includes(typeof value) ? textOf(value).trim() : ''
}

/** The target with the input's values in it, or the names that the input does not fill. */
export function fillTarget(target: string, input: unknown, write = (word: string) => word): FilledTarget {
  const names = new Set(Array.from(target.matchAll(PLACEHOLDER), ([, name = '']) => name))
  const missing = [...names].filter((name) => wordOf(input, name) === '')
  if (missing.length > 0) return { missing }
  return { text: target.replace(PLACEHOLDER, (_, name: string) => write(wordOf(input, name))) }
}

/**
 * The same for an address, with the values encoded. A value that takes the place of the whole address is left as it is.
 */
export const fillAddress = (target: string, input: unknown): FilledTarget =>
  fillTarget(target, input, WHOLE.test(target) ? undefined : encodeURIComponent)
