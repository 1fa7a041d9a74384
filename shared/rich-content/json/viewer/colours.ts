import { patternInAnyCase } from '@quendal/kit/any-case'

type JsonTokenKind = 'key' | 'string' | 'literal'

/** A stretch of text in one colour, or in none. */
export interface JsonPiece {
  readonly text: string
  readonly kind?: JsonTokenKind
}

/** They read well on the page in either theme, and on a mark. */
export const JSON_TOKEN_COLORS: Readonly<Record<JsonTokenKind, string>> = {
  key: 'light-dark(hsl(210 70% 42%), hsl(210 70% 70%))',
  string: 'light-dark(hsl(142 60% 29%), hsl(142 60% 58%))',
  literal: 'light-dark(hsl(24 80% 37%), hsl(24 80% 66%))',
}

/** Behind what was searched for. */
export const FIND_MARK_COLOR = 'light-dark(rgb(250 204 21 / 0.4), hsl(48 96% 25% / 0.4))'

/** A longer text is shown without colours. */
export const HIGHLIGHT_MAX_CHARS = 400_000

/** A string that never ends reaches to the text's end, or the search would start anew at each quote in it. */
const TOKENS = /"[^"\\]*(?:\\[\s\S][^"\\]*)*(?:"(\s*:)?|\\?$)|\b(?:true|false|null)\b|-?\d+(?:\.\d+)?(?:[eE][+-]?\d+)?/g

const PIECES_OF_A_RUN = 200

const REST_OF_STRING = /[^"\\]*(?:\\[\s\S][^"\\]*)*/y

/**
 * The pieces of a text that may still grow. What more text can't change is coloured once; that is all but the last
 * token, and of an open string all that was read of it.
 */
export class GrowingColours {
  /** The pieces that no further text can change, in runs that keep their identity once they are full. */
  readonly #settled: JsonPiece[][] = [[]]
  #open: readonly JsonPiece[] = []
  #text = ''
  /** Where the open pieces begin. */
  #openFrom = 0
  /** How far an open string has been read. */
  #stringReadTo: number | undefined

  /** Whether the text goes on as the last one did; if not, it takes a new record. */
  canTake = (text: string): boolean => text.startsWith(this.#text)

  take(text: string): void {
    if (text === this.#text) return
    this.#text = text
    if (this.#stringReadTo !== undefined) {
      REST_OF_STRING.lastIndex = this.#stringReadTo
      REST_OF_STRING.test(text)
      this.#stringReadTo = REST_OF_STRING.lastIndex
      if (text[this.#stringReadTo] !== '"') {
        this.#open = [{ text: text.slice(this.#openFrom), kind: 'string' }]
        return
      }
      this.#stringReadTo = undefined
    }
    const found: { piece: JsonPiece; from: number }[] = []
    const add = (from: number, to: number, kind?: JsonTokenKind) => {
      if (to > from) found.push({ piece: { text: text.slice(from, to), ...(kind && { kind }) }, from })
    }
    let last = this.#openFrom
    let lastToken = last
    TOKENS.lastIndex = last
    for (let match = TOKENS.exec(text); match; match = TOKENS.exec(text)) {
      const [token, colon] = match
      const end = match.index + token.length
      add(last, match.index)
      lastToken = match.index
      if (colon) {
        add(match.index, end - colon.length, 'key')
        add(end - colon.length, end)
      } else add(match.index, end, token[0] === '"' ? 'string' : 'literal')
      last = end
      if (end === text.length && token[0] === '"' && isOpenString(token))
        this.#stringReadTo = readTo(token, match.index)
    }
    add(last, text.length)
    const firstOpen = found.findIndex(({ from }) => from >= lastToken)
    for (const { piece } of found.slice(0, firstOpen)) this.#settle(piece)
    this.#open = found.slice(firstOpen).map(({ piece }) => piece)
    this.#openFrom = lastToken
  }

  /** All pieces in order. */
  runs(): JsonPiece[][] {
    const full = this.#settled.slice(0, -1)
    return [...full, [...(this.#settled.at(-1) ?? []), ...this.#open]]
  }

  #settle(piece: JsonPiece): void {
    const run = this.#settled.at(-1)
    if (run && run.length < PIECES_OF_A_RUN) run.push(piece)
    else this.#settled.push([piece])
  }
}

function isOpenString(token: string): boolean {
  REST_OF_STRING.lastIndex = 1
  REST_OF_STRING.test(token)
  return token[REST_OF_STRING.lastIndex] !== '"'
}

/** A backslash at the very end belongs to what comes next. */
function readTo(token: string, start: number): number {
  REST_OF_STRING.lastIndex = 1
  REST_OF_STRING.test(token)
  return start + REST_OF_STRING.lastIndex
}

export function highlightJsonTokens(text: string): JsonPiece[] {
  const colours = new GrowingColours()
  colours.take(text)
  return colours.runs().flat()
}

export function splitPieceLines(pieces: readonly JsonPiece[]): JsonPiece[][] {
  const lines: JsonPiece[][] = [[]]
  for (const piece of pieces) {
    const parts = piece.kind ? [piece.text] : piece.text.split('\n')
    parts.forEach((text, index) => {
      if (index > 0) lines.push([])
      if (text !== '') lines.at(-1)?.push({ ...piece, text })
    })
  }
  return lines
}

/** Finds a text in any letter case. Lower-casing both would move the places behind letters that grow by it. */
export function findPattern(find: string): RegExp | undefined {
  return find === '' ? undefined : new RegExp(patternInAnyCase(find), 'giu')
}
