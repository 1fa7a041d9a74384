export interface TextChange {
  readonly from: number
  readonly to: number
  readonly insert: string
}

/** The text as the editor holds it, which has one kind of line break only. */
export const withEditorBreaks = (text: string): string => text.replace(/\r\n?/g, '\n')

/** The one stretch in which two texts differ, so that a caret beside it stays where it is. */
export function changeBetween(before: string, after: string): TextChange | undefined {
  if (before === after) return undefined
  const shorter = Math.min(before.length, after.length)
  let from = 0
  while (from < shorter && before.charCodeAt(from) === after.charCodeAt(from)) from++
  let same = 0
  while (
    same < shorter - from &&
    before.charCodeAt(before.length - 1 - same) === after.charCodeAt(after.length - 1 - same)
  ) {
    same++
  }
  return { from, to: before.length - same, insert: after.slice(from, after.length - same) }
}
