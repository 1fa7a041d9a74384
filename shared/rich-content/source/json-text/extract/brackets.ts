import { JsonReader } from '../reader/json-reader'
import { BRACKETS_ALONE } from '../reader/rules'

/** Calls for each bracket and comma outside of strings. Answers whether the text ends inside a string. */
export function visitPunctuation(text: string, visit: (character: string, offset: number) => void): boolean {
  const marks = new JsonReader(BRACKETS_ALONE)
  for (let at = marks.read(text, 0); marks.token; at = marks.read(text, at)) {
    if (marks.token !== 'string') visit(text.charAt(at - 1), at - 1)
  }
  return marks.begun === 'string'
}

const CLOSERS: Readonly<Record<string, string>> = { '{': '}', '[': ']' }

/** The closers of the brackets that are still open, the innermost first. */
export function closingSuffix(text: string): string {
  const open: string[] = []
  visitPunctuation(text, (character) => {
    const closer = CLOSERS[character]
    if (closer) open.push(closer)
    else if (character !== ',') open.pop()
  })
  return open.reverse().join('')
}

/** The text without closers that close nothing, or another bracket than the latest. */
export function withoutUnmatchedClosers(text: string): string {
  const open: string[] = []
  const parts: string[] = []
  let copied = 0
  visitPunctuation(text, (character, offset) => {
    const closer = CLOSERS[character]
    if (closer) open.push(closer)
    else if (character !== ',') {
      if (open.at(-1) === character) open.pop()
      else {
        parts.push(text.slice(copied, offset))
        copied = offset + 1
      }
    }
  })
  return parts.join('') + text.slice(copied)
}
