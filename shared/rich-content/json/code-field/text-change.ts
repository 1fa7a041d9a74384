import type { Text } from '@codemirror/state'

interface TextChange {
  readonly from: number
  readonly to: number
  readonly insert: string
}

/** The text as the editor holds it, which has one kind of line break only. */
export const withEditorBreaks = (text: string): string => text.replace(/\r\n?/g, '\n')

/**
 * The one stretch in which a text differs from the editor's, so that a caret beside it stays where it is. The editor's
 * is read line by line from both ends, since putting megabytes of it together holds up the page.
 */
export function changeBetween(before: Text, after: string): TextChange | undefined {
  const shorter = Math.min(before.length, after.length)
  let from = 0
  for (const part of before.iter()) {
    if (after.startsWith(part, from)) from += part.length
    else {
      for (let at = 0; part.charCodeAt(at) === after.charCodeAt(from); at++) from++
      break
    }
  }
  if (from === before.length && from === after.length) return undefined

  const longest = shorter - from
  let same = 0
  for (const part of before.iter(-1)) {
    const end = after.length - same
    if (same + part.length <= longest && after.endsWith(part, end)) same += part.length
    else {
      for (let at = 1; same < longest && part.charCodeAt(part.length - at) === after.charCodeAt(end - at); at++) same++
      break
    }
  }
  return { from, to: before.length - same, insert: after.slice(from, after.length - same) }
}
