import { fenceLineRoles } from '@quendal/rich-content/code-ranges'

const FENCE = /^([ \t]*)(:{3,})[ \t]*([A-Za-z][\w-]*)?/
/** What stands in columns and in tabs. */
const CHILD_OF = new Map([
  ['columns', 'column'],
  ['tabs', 'tab'],
])

interface Opener {
  readonly line: number
  readonly name: string
  /** How many colons it has. */
  length: number
  /** The most colons of a directive in it. */
  inner: number
  /** One in it has become longer. */
  holdsLonger?: boolean
  /** Where the last directive in it has ended. */
  innerEnd?: number
}

/**
 * Makes the lines around columns and tabs longer than those of each column. The parser wants that, but models write three
 * colons everywhere, and the first column's end would then end all of them.
 */
export function lengthenLayoutFences(text: string): string {
  if (!/:::[ \t]*(?:columns|tabs)/.test(text)) return text
  const lines = text.split('\n')
  const roles = fenceLineRoles(text)
  const longer = new Map<number, number>()
  const endsBehind = new Map<number, string>()
  const open: Opener[] = []

  function close(end?: number): void {
    const opener = open.pop()
    if (!opener) return
    const isLonger = opener.inner >= opener.length && (CHILD_OF.has(opener.name) || opener.holdsLonger === true)
    if (isLonger) {
      opener.length = opener.inner + 1
      longer.set(opener.line, opener.length)
      if (end !== undefined) longer.set(end, opener.length)
      // Without an end of their own they would take in all that follows.
      else if (opener.innerEnd !== undefined) endsBehind.set(opener.innerEnd, `\n${':'.repeat(opener.length)}`)
    }
    const around = open.at(-1)
    if (!around) return
    around.inner = Math.max(around.inner, opener.length)
    around.innerEnd = end
    around.holdsLonger ||= isLonger
  }

  for (const [index, line] of lines.entries()) {
    const [, , colons = '', name] = (roles[index] === 'prose' && FENCE.exec(line)) || []
    if (colons === '') continue
    if (name === undefined) {
      close(index)
      continue
    }
    const around = open.at(-1)
    // Columns that nobody ends one by one can't be told from columns in columns.
    if (around?.name === name && [...CHILD_OF.values()].includes(name)) return text
    open.push({ line: index, name, length: colons.length, inner: 0 })
  }
  while (open.length > 0) close()
  if (longer.size === 0) return text
  return lines
    .map((line, index) => {
      const length = longer.get(index)
      return (length ? line.replace(/:{3,}/, ':'.repeat(length)) : line) + (endsBehind.get(index) ?? '')
    })
    .join('\n')
}
