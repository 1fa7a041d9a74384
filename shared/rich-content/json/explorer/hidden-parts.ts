import { isNested } from '../panes/cells'

/** The entry under which a key's content is hidden. */
export const hiddenEntry = (key: string): string => `data.${key}`

const BRACKETED = /\["[^"]*"\]|\[\d+\]/g

const HIDDEN = { hidden: true }

/** The value with its hidden objects and lists closed. Texts and numbers always show. */
export function maskHidden(value: unknown, entries: readonly string[]): unknown {
  const hidden = entries.map((entry) => entry.replaceAll(BRACKETED, ''))
  const begins = (path: string) => hidden.some((entry) => entry.startsWith(`${path}.`) || entry.startsWith(`${path}[`))
  const isHidden = (path: string) =>
    hidden.some((entry) => path === entry || path.startsWith(`${entry}.`) || path.startsWith(`${entry}[`))
  function mask(current: unknown, path: string): unknown {
    if (!isNested(current)) return current
    if (isHidden(path)) return Array.isArray(current) ? [HIDDEN] : HIDDEN
    // What can't lead to anything hidden stays the object that it is.
    if (!begins(path)) return current
    if (Array.isArray(current)) return current.map((item, index) => mask(item, `${path}[${index}]`))
    return Object.fromEntries(Object.entries(current).map(([key, member]) => [key, mask(member, `${path}.${key}`)]))
  }
  return mask(value, 'data')
}
