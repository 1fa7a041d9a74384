import { endOfString } from '../quoted-parts'

/** Calls for each bracket and comma outside of strings. Answers whether the text ends inside a string. */
export function visitPunctuation(
  text: string,
  visit: (character: string, offset: number) => boolean | undefined,
  from = 0,
): boolean {
  const marks = /["{}[\],]/g
  marks.lastIndex = from
  for (let mark = marks.exec(text); mark; mark = marks.exec(text)) {
    if (mark[0] !== '"') {
      if (visit(mark[0], mark.index)) return false
      continue
    }
    const end = endOfString(text, mark.index)
    if (end === -1) return true
    marks.lastIndex = end
  }
  return false
}

const CLOSERS: Readonly<Record<string, string>> = { '{': '}', '[': ']' }

/** The closers of the brackets that are still open, the innermost first. */
export function closingSuffix(text: string): string {
  const open: string[] = []
  visitPunctuation(text, (character) => {
    const closer = CLOSERS[character]
    if (closer) open.push(closer)
    else if (character !== ',') open.pop()
    return undefined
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
    return undefined
  })
  return parts.join('') + text.slice(copied)
}

interface BareCandidate {
  readonly startIndex: number
  /** Its last character. */
  readonly endIndex: number
  readonly isComplete: boolean
}

export interface Span {
  readonly start: number
  readonly end: number
}

/** The stretches between brackets outside of fences, in the order of the text. An unclosed one ends with it. */
export function* findBareBlocks(text: string, fences: readonly Span[]): Generator<BareCandidate> {
  const marks = /["{[]/g
  let fence = 0
  for (let mark = marks.exec(text); mark; mark = marks.exec(text)) {
    const { index } = mark
    while ((fences[fence]?.end ?? Number.POSITIVE_INFINITY) <= index) fence++
    const around = fences[fence]
    if (around && around.start <= index) {
      marks.lastIndex = around.end
      continue
    }
    if (mark[0] === '"') {
      const end = endOfString(text, index)
      if (end === -1) return
      marks.lastIndex = end
      continue
    }
    const endIndex = partnerOf(text, index)
    yield { startIndex: index, endIndex: endIndex ?? text.length - 1, isComplete: endIndex !== undefined }
    if (endIndex === undefined) return
    marks.lastIndex = endIndex + 1
  }
}

/** Where the bracket closes, counting only its own kind. */
export function partnerOf(text: string, opener: number): number | undefined {
  const open = text[opener] ?? ''
  const close = CLOSERS[open]
  let depth = 0
  let partner: number | undefined
  visitPunctuation(
    text,
    (character, offset) => {
      if (character === open) depth++
      else if (character === close && --depth === 0) partner = offset
      return partner !== undefined
    },
    opener,
  )
  return partner
}
