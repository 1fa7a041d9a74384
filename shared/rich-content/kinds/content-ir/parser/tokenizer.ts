import { JSON_ESCAPES } from '@quendal/kit/json-escapes'
import { parseJson } from '@quendal/kit/parse-json'

export type JsonToken =
  | { readonly type: 'punct'; readonly value: '{' | '}' | '[' | ']' | ':' | ','; readonly at: number }
  | { readonly type: 'string'; readonly value: string; readonly at: number }
  | { readonly type: 'number'; readonly value: number; readonly at: number }
  | { readonly type: 'boolean'; readonly value: boolean; readonly at: number }
  | { readonly type: 'null'; readonly value: null; readonly at: number }

type Mode = 'normal' | 'string' | 'escape' | 'unicode' | 'primitive'

/** What each mode takes in one go; the character behind it needs a decision. */
const RUNS: Readonly<Partial<Record<Mode, RegExp>>> = {
  normal: /\s+/y,
  string: /[^"\\\n\r]+/y,
  primitive: /[^\s{}[\]:,]+/y,
}

/** Reads JSON that comes in pieces of any size, and hands on each token as soon as it is complete. */
export class StreamingJsonTokenizer {
  readonly #onToken: (token: JsonToken) => void
  #mode: Mode = 'normal'
  #position = 0
  /** The string, number or word that is being read, and where it began. */
  #buffer = ''
  #tokenStart = 0
  #hexDigits = ''

  constructor(onToken: (token: JsonToken) => void) {
    this.#onToken = onToken
  }

  /** How many characters were read. */
  get position(): number {
    return this.#position
  }

  /** Throws at the first fault. After that the tokenizer takes no more text. */
  push(piece: string): void {
    const start = this.#position
    for (let at = 0; at < piece.length; ) {
      const run = this.#runAt(piece, at)
      if (run && this.#mode !== 'normal') this.#buffer += run
      at += run.length
      this.#position = start + at
      if (at === piece.length) return
      if (run) continue
      at++
      this.#position = start + at
      this.#take(piece.charAt(at - 1), start + at - 1)
    }
  }

  /** No more text will come. */
  end(): void {
    if (this.#mode === 'primitive') this.#endPrimitive()
    else if (this.#mode !== 'normal') {
      throw new Error(`Stream ended while parsing JSON ${this.#mode} at ${this.#position}`)
    }
  }

  #runAt(piece: string, at: number): string {
    const run = RUNS[this.#mode]
    if (!run) return ''
    run.lastIndex = at
    return run.exec(piece)?.[0] ?? ''
  }

  #take(char: string, offset: number): void {
    switch (this.#mode) {
      case 'primitive':
        this.#endPrimitive()
        if (!/\s/.test(char)) this.#begin(char, offset)
        return
      case 'normal':
        this.#begin(char, offset)
        return
      case 'string':
        if (char === '\\') this.#mode = 'escape'
        else if (char === '"') this.#endString()
        else throw new Error(`Invalid unescaped newline in JSON string at ${offset}`)
        return
      case 'escape':
        if (char !== 'u' && !Object.hasOwn(JSON_ESCAPES, char))
          throw new Error(`Invalid JSON escape sequence at ${offset}`)
        this.#buffer += JSON_ESCAPES[char] ?? ''
        this.#mode = char === 'u' ? 'unicode' : 'string'
        return
      case 'unicode':
        if (!/[\da-fA-F]/.test(char)) throw new Error(`Invalid unicode escape at ${offset}`)
        this.#hexDigits += char
        if (this.#hexDigits.length < 4) return
        this.#buffer += String.fromCharCode(Number.parseInt(this.#hexDigits, 16))
        this.#hexDigits = ''
        this.#mode = 'string'
    }
  }

  #begin(char: string, offset: number) {
    switch (char) {
      case '{':
      case '}':
      case '[':
      case ']':
      case ':':
      case ',':
        this.#onToken({ type: 'punct', value: char, at: offset })
        return
      case '"':
        this.#mode = 'string'
        this.#buffer = ''
        break
      default:
        if (!/[-\dtfn]/.test(char)) throw new Error(`Unexpected character "${char}" at ${offset}`)
        this.#mode = 'primitive'
        this.#buffer = char
    }
    this.#tokenStart = offset
  }

  #endString() {
    const value = this.#buffer
    this.#mode = 'normal'
    this.#buffer = ''
    this.#onToken({ type: 'string', value, at: this.#tokenStart })
  }

  #endPrimitive() {
    const text = this.#buffer
    const at = this.#tokenStart
    this.#mode = 'normal'
    this.#buffer = ''
    const value = parseJson(text)
    if (typeof value === 'number') this.#onToken({ type: 'number', value, at })
    else if (typeof value === 'boolean') this.#onToken({ type: 'boolean', value, at })
    else if (value === null) this.#onToken({ type: 'null', value, at })
    else throw new Error(`Invalid JSON primitive "${text}" at ${at}`)
  }
}
