import { createScanner, type ScanError, type SyntaxKind } from 'jsonc-parser'
import { fitsDouble } from './exact-numbers'
import { atOnce, type Slices, TOKENS_OF_A_SLICE } from './slices'

export interface JsonFault {
  readonly message: string
  readonly offset: number
  /** Counted from 1. */
  readonly line: number
  readonly column: number
}

/**
 * What one pass over a JSON text finds. Commas and colons are not listed, since the order of the other tokens implies
 * them: in an object, keys and values take turns.
 */
export interface JsonText {
  readonly text: string
  readonly count: number
  readonly starts: Uint32Array
  /** For a bracket the token of its partner, for any other token the place where it ends. */
  readonly links: Uint32Array
  /** 0 for a single value. */
  readonly depth: number
  /** Whether the engine's own numbers would lose digits of the text. */
  readonly hasLongNumbers: boolean
  /** The first mistake. What follows it is not listed. */
  readonly fault?: JsonFault
}

/** What may come next. */
enum Next {
  Value,
  ValueOrClose,
  Key,
  KeyOrClose,
  Colon,
  CommaOrClose,
  End,
}

const EXPECTED: Readonly<Record<Next, string>> = {
  [Next.Value]: 'Expected a value',
  [Next.ValueOrClose]: 'Expected a value or "]"',
  [Next.Key]: 'Expected a name in double quotes',
  [Next.KeyOrClose]: 'Expected a name in double quotes or "}"',
  [Next.Colon]: 'Expected ":"',
  [Next.CommaOrClose]: 'Expected "," or the closing bracket',
  [Next.End]: 'Expected nothing after the value',
}

const BYTE_ORDER_MARK = 0xfeff

// The library has these as constants of its declarations, which leave nothing to import.
const NO_ERROR: ScanError.None = 0
const END_OF_TEXT: SyntaxKind.EOF = 17
const LINE_BREAK: SyntaxKind.LineBreakTrivia = 14
const BLANKS: SyntaxKind.Trivia = 15
const LINE_COMMENT: SyntaxKind.LineCommentTrivia = 12
const BLOCK_COMMENT: SyntaxKind.BlockCommentTrivia = 13
const UNKNOWN: SyntaxKind.Unknown = 16

/** Reads the text once. Nothing recurses, so it may nest as deep as it likes. */
export const readJsonText = (text: string): JsonText => atOnce(readJsonTextInSlices(text))

/** The same in pieces of a few milliseconds, between which a page can draw. */
export function* readJsonTextInSlices(text: string): Slices<JsonText> {
  const list = new TokenList(text.length)
  const scanner = createScanner(text)
  // Files begin with one now and then, and to their readers it is white space.
  if (text.charCodeAt(0) === BYTE_ORDER_MARK) scanner.setPosition(1)
  const open: number[] = []
  let next = Next.Value
  let depth = 0
  let hasLongNumbers = false

  const afterValue = () => (open.length === 0 ? Next.End : Next.CommaOrClose)
  const isInObject = () => open.length > 0 && text[list.starts[open[open.length - 1] ?? 0] ?? 0] === '{'
  const found = (fault?: JsonFault): JsonText => ({
    text,
    count: list.count,
    starts: list.starts,
    links: list.links,
    depth,
    hasLongNumbers,
    fault,
  })

  for (let scanned = 1; ; scanned++) {
    if (scanned % TOKENS_OF_A_SLICE === 0) yield
    const kind = scanner.scan()
    if (kind === BLANKS || kind === LINE_BREAK) continue
    const start = scanner.getTokenOffset()
    const end = start + scanner.getTokenLength()
    const first = text[start]
    if (kind === END_OF_TEXT)
      return found(next === Next.End ? undefined : faultAt(text, start, 'The text ends too early'))
    if (kind === LINE_COMMENT || kind === BLOCK_COMMENT || kind === UNKNOWN)
      return found(faultAt(text, start, EXPECTED[next]))
    // The scanner lets tabs pass in strings.
    if (scanner.getTokenError() !== NO_ERROR || (first === '"' && text.slice(start, end).includes('\t')))
      return found(faultAt(text, start, first === '"' ? 'This text is not valid' : EXPECTED[next]))

    const isValueNext = next === Next.Value || next === Next.ValueOrClose
    const isCloserNext = next === Next.CommaOrClose || next === (isInObject() ? Next.KeyOrClose : Next.ValueOrClose)
    if (first === '{' || first === '[') {
      if (!isValueNext) return found(faultAt(text, start, EXPECTED[next]))
      open.push(list.add(start, 0))
      depth = Math.max(depth, open.length)
      next = first === '{' ? Next.KeyOrClose : Next.ValueOrClose
    } else if (first === '}' || first === ']') {
      if (!isCloserNext || isInObject() !== (first === '}')) return found(faultAt(text, start, EXPECTED[next]))
      const opener = open.pop() ?? 0
      // Adding may replace the lists.
      const closer = list.add(start, opener)
      list.links[opener] = closer
      next = afterValue()
    } else if (first === ',' && next === Next.CommaOrClose) next = isInObject() ? Next.Key : Next.Value
    else if (first === ':' && next === Next.Colon) next = Next.Value
    else if (first === '"' && (next === Next.Key || next === Next.KeyOrClose)) {
      list.add(start, end)
      next = Next.Colon
    } else if (isValueNext && first !== ',' && first !== ':') {
      list.add(start, end)
      hasLongNumbers ||= first !== '"' && !fitsDouble(text.slice(start, end))
      next = afterValue()
    } else return found(faultAt(text, start, EXPECTED[next]))
  }
}

function faultAt(text: string, offset: number, expected: string): JsonFault {
  const before = text.slice(0, offset)
  const line = before.split('\n').length
  const column = offset - before.lastIndexOf('\n')
  return { message: `${expected} (line ${line}, column ${column})`, offset, line, column }
}

/** Two growing lists of numbers, four bytes each: a text of 10 MB may hold five million tokens. */
class TokenList {
  count = 0
  starts: Uint32Array
  links: Uint32Array

  constructor(textLength: number) {
    const size = Math.max(16, textLength >> 3)
    this.starts = new Uint32Array(size)
    this.links = new Uint32Array(size)
  }

  add(start: number, link: number): number {
    if (this.count === this.starts.length) {
      this.starts = doubled(this.starts)
      this.links = doubled(this.links)
    }
    this.starts[this.count] = start
    this.links[this.count] = link
    return this.count++
  }
}

function doubled(list: Uint32Array): Uint32Array {
  const larger = new Uint32Array(list.length * 2)
  larger.set(list)
  return larger
}
