/*
 * Gives a part a page value and its setter, through the surface value with the page prefix.
 * Reading converts to the kind asked for, and writing passes the value on as it is. Mistakes in
 * either direction yield a warning rather than an exception, once for each combination of mistake,
 * name and kind.
 */
import { useValue } from '@quendal/applets/kit/values/use-value'
import { globalSlot } from '@quendal/kit/global-slot'
import { useCallback } from 'react'
import { nameOfPageValue } from './shared-names'
import { convertPageValue, isPageValueKind, isWellFormed, kindOfPageValue, PAGE_VALUE_KINDS } from './value-kinds'

const isPresent = (value: unknown) => value !== undefined && value !== null

/** For whoever writes the part: once for each value, kind and mistake, however often the part draws. */
function warnOnceOf(mistake: 'kind' | 'read' | 'write', name: string, kind: string, message: string): void {
  const told = globalSlot('quendal.applets.page-value-warnings', () => new Set<string>())
  // As a JSON array the three strings cannot run together, whatever characters the name contains.
  const key = JSON.stringify([mistake, name, kind])
  if (told.has(key)) return
  told.add(key)
  console.warn(message)
}

function readAs(name: string, value: unknown, kind: string): unknown {
  if (!isPageValueKind(kind)) {
    const kinds = PAGE_VALUE_KINDS.join(', ')
    const remedy = 'Leave the kind out to share any value.'
    const message = `"${kind}" is not a page value kind (${kinds}); "${name}" reads as nothing. ${remedy}`
    warnOnceOf('kind', name, kind, message)
    return undefined
  }
  // Nothing chosen yet is an ordinary state, so it gives no warning. An unknown kind has already
  // been reported by then.
  if (!isPresent(value)) return undefined
  // The kind asked for is tried first: `2024-05-01` counts as a date when a date is wanted, though
  // it is a text too.
  const own = kindOfPageValue(value, kind)
  const read = own && convertPageValue(value, own, kind)
  if (read === undefined) {
    const what = own ? `a ${own}` : 'a value of no page kind'
    warnOnceOf('read', name, kind, `"${name}" holds ${what} that cannot read as ${kind}; it reads as nothing.`)
  }
  return read
}

/** A value that all parts of the page share. With a kind, it is read as one of that kind, or as nothing. */
export function usePageValue(name: string, kind?: string) {
  const [shared, setShared] = useValue(nameOfPageValue(name))
  const set = useCallback(
    (value: unknown) => {
      // Only warns: the malformed value is still shared, and parts that read without a kind
      // receive it.
      if (isPageValueKind(kind) && isPresent(value) && !isWellFormed(value, kind)) {
        const so = `parts reading it as ${kind} see nothing.`
        warnOnceOf('write', name, kind, `"${name}" was set to a value that is not a well-formed ${kind}; ${so}`)
      }
      return setShared(value ?? null)
    },
    [name, kind, setShared],
  )
  // Null and undefined both come out as undefined here, also without a kind.
  const value = kind === undefined ? (shared ?? undefined) : readAs(name, shared, kind)
  return [value, set] as const
}
