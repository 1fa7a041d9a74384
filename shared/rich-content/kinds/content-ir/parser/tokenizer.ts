import { parseJson } from '@quendal/kit/parse-json'
import { JsonReader } from '@quendal/rich-content/json-text/reader/json-reader'
import { inDoubleQuotes, JSON_ESCAPE, type JsonRules } from '@quendal/rich-content/json-text/reader/rules'
import { stringText } from '@quendal/rich-content/json-text/reader/string-text'

type Mark = '{' | '}' | '[' | ']' | ':' | ','

export type JsonToken =
  | { readonly type: 'punct'; readonly value: Mark; readonly at: number }
  | { readonly type: 'string'; readonly value: string; readonly at: number }
  | { readonly type: 'number'; readonly value: number; readonly at: number }
  | { readonly type: 'boolean'; readonly value: boolean; readonly at: number }
  | { readonly type: 'null'; readonly value: null; readonly at: number }

/** Who takes the tokens minds their order, and says what is wrong with it. */
const TOKENS: JsonRules = {
  others: /\s*/y,
  strings: inDoubleQuotes(/[^"\\\n\r]*/y),
  escapes: JSON_ESCAPE,
  scalar: (first) => (/[-\dtfn]/.test(first) ? PRIMITIVE : undefined),
  anyOrder: true,
}

const PRIMITIVE = {
  run: /[^\s{}[\]:,]*/y,
  fits: (text: string, isWhole: boolean) => !isWhole || parseJson(text) !== undefined,
}

/** Reads JSON that comes in pieces of any size, and hands on each token as soon as it is complete. */
export class StreamingJsonTokenizer {
  readonly #onToken: (token: JsonToken) => void
  readonly #json = new JsonReader(TOKENS)
  #position = 0

  constructor(onToken: (token: JsonToken) => void) {
    this.#onToken = onToken
  }

  /** How many characters were read. */
  get position(): number {
    return this.#position
  }

  /** Throws at the first fault. After that the tokenizer takes no more text. */
  push(piece: string): void {
    const json = this.#json
    const start = this.#position
    for (let at = 0; at < piece.length; ) {
      at = json.read(piece, at)
      if (json.status === 'broken') {
        // The character at fault has been read, and behind a number or a word the one that ended it.
        this.#position = start + at + 1 + (json.begun === 'scalar' ? json.raw.length : 0)
        this.#fail(start + at, piece.charAt(at))
      }
      this.#position = start + at + (json.token === 'scalar' ? 1 : 0)
      this.#tell(start + at, piece.charAt(at - 1))
    }
  }

  /** No more text will come. */
  end(): void {
    const { begun, begunEscape } = this.#json
    if (begun === 'string') {
      const mode = begunEscape === '' ? 'string' : begunEscape === '\\' ? 'escape' : 'unicode'
      throw new Error(`Stream ended while parsing JSON ${mode} at ${this.#position}`)
    }
    if (!begun) return
    const at = this.#position + this.#json.read(' ', 0)
    if (this.#json.status === 'broken') this.#fail(at)
    this.#tell(at)
  }

  /** Hands on the token that was read last, if there is one. */
  #tell(end: number, mark = '') {
    const { token, raw } = this.#json
    if (token === 'string') {
      this.#onToken({ type: 'string', value: stringText(raw.slice(1, -1)), at: end - raw.length })
    } else if (token === 'scalar') {
      const value = parseJson(raw)
      const at = end - raw.length
      if (typeof value === 'number') this.#onToken({ type: 'number', value, at })
      else if (typeof value === 'boolean') this.#onToken({ type: 'boolean', value, at })
      else this.#onToken({ type: 'null', value: null, at })
    } else if (token) this.#onToken({ type: 'punct', value: mark as Mark, at: end - 1 })
  }

  #fail(at: number, sign = ''): never {
    const { begun, begunEscape, raw } = this.#json
    if (begun === 'scalar') throw new Error(`Invalid JSON primitive "${raw}" at ${at}`)
    if (!begun) throw new Error(`Unexpected character "${sign}" at ${at}`)
    if (begunEscape === '') throw new Error(`Invalid unescaped newline in JSON string at ${at}`)
    throw new Error(`Invalid ${begunEscape === '\\' ? 'JSON escape sequence' : 'unicode escape'} at ${at}`)
  }
}
