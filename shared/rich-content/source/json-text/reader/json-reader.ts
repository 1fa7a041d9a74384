import type { JsonRules, ScalarRule, StringRule } from './rules'

export type JsonToken = 'opener' | 'closer' | 'colon' | 'comma' | 'key' | 'string' | 'scalar'

type Expected = 'anything' | 'value' | 'item' | 'key' | 'colon' | 'comma' | 'nothing'

const BLANKS = /[ \t\n\r]*/y
const LONGEST_ESCAPE = 6
const BEGUN_ESCAPE = /\\(?:u[\da-f]{0,3})?/iy

function endOf(pattern: RegExp, text: string, at: number): number {
  pattern.lastIndex = at
  return pattern.test(text) ? pattern.lastIndex : at
}

/**
 * Reads one value, also from a text that arrives in pieces: each character once, and one token at a time. Whatever has to
 * know how far a value reaches uses this, with rules that say what counts as one.
 */
export class JsonReader {
  /** It is broken once something has come that can't go on with the value. */
  status: 'open' | 'whole' | 'broken' = 'open'
  /** What the last reading has finished, if anything. */
  token: JsonToken | undefined
  /** The last token of all. */
  last: JsonToken | undefined
  /** The token that the end of the last piece has cut, and the escape in it that is cut, too. */
  begun: 'key' | 'string' | 'scalar' | undefined
  begunEscape = ''

  readonly #rules: JsonRules
  #expected: Expected
  /** What closes the brackets that are open, the innermost last. */
  readonly #closers: string[] = []
  /** How the token goes on that is begun. */
  #rule: StringRule | ScalarRule | undefined
  /** The last key, string, number or word: what came of it in earlier pieces, and where the rest stands. */
  #before = ''
  #text = ''
  #start = 0
  #end = 0

  constructor(rules: JsonRules) {
    this.#rules = rules
    this.#expected = rules.anyOrder ? 'anything' : 'value'
  }

  /** The last key, string, number or word as it is written, as far as it has come. */
  get raw(): string {
    return this.#before + this.#text.slice(this.#start, this.#end)
  }

  /**
   * Reads one token from the offset on, or as much of it as the text holds. Answers where it has come to: behind the token,
   * or at what is wrong. That may be a word which began before this text.
   */
  read(text: string, from: number): number {
    this.token = undefined
    let at = from
    if (!this.#rule) {
      // Most tokens follow right behind the last one.
      if (text.charCodeAt(at) <= 0x20) at = endOf(BLANKS, text, at)
      if (this.#rules.others) at = endOf(this.#rules.others, text, at)
      if (at === text.length) return at
      if (!this.#begin(text.charAt(at))) return this.#break(at)
      if (!this.#rule) return at + 1
    }
    this.#text = text
    this.#start = at
    return 'quote' in this.#rule ? this.#readString(this.#rule) : this.#readScalar(this.#rule)
  }

  /** The bracket that was opened last is known to close further on, where the next token is looked for. */
  skipGroup(): void {
    this.#finish('closer')
  }

  /** Whether a token may begin here with this sign. One that is no longer has been read with it. */
  #begin(sign: string): boolean {
    const expected = this.#expected
    const takesAnything = expected === 'anything'
    const takesValue = expected === 'value' || expected === 'item' || takesAnything
    switch (sign) {
      case '{':
      case '[':
        return takesValue && this.#finish('opener', sign)
      case '}':
      case ']':
        return (takesAnything || this.#mayClose(sign)) && this.#finish('closer')
      case ':':
        return (takesAnything || expected === 'colon') && this.#finish('colon')
      case ',':
        return (takesAnything || expected === 'comma') && this.#finish('comma')
    }
    const isKey = expected === 'key'
    if (!isKey && !takesValue) return false
    const string = this.#rules.strings[sign]
    this.#rule = string ?? this.#rules.scalar(sign, isKey)
    if (!this.#rule) return false
    this.#before = ''
    this.begun = isKey ? 'key' : string ? 'string' : 'scalar'
    return true
  }

  #mayClose(sign: string): boolean {
    const isBehindValue = this.#expected === 'comma' || this.last === 'opener'
    const mayBehindComma = this.last === 'comma' && this.#rules.lastCommas === true
    return (isBehindValue || mayBehindComma) && this.#closers.at(-1) === sign
  }

  #readScalar({ run, fits }: ScalarRule): number {
    this.#end = endOf(run, this.#text, this.#start)
    const { raw } = this
    const isWhole = this.#end < this.#text.length
    if (!fits(raw, isWhole)) return this.#break(this.#end - raw.length)
    return isWhole ? this.#finishAt(this.#end) : this.#keep()
  }

  #readString({ quote, run }: StringRule): number {
    const text = this.#text
    let at = this.#before === '' ? this.#start + 1 : this.#start
    if (this.begunEscape !== '') at = this.#readEscape(at)
    while (this.status === 'open') {
      at = endOf(run, text, at)
      if (at === text.length) return this.#keep()
      const sign = text[at]
      if (sign === quote) return this.#finishAt(at + 1)
      at = sign === '\\' ? this.#readEscape(at) : this.#break(at)
    }
    return at
  }

  #readEscape(at: number): number {
    const { escapes } = this.#rules
    const end = this.begunEscape === '' ? endOf(escapes, this.#text, at) : at
    if (end > at) return end
    // It is wrong, or cut by the end of a piece.
    const before = this.begunEscape.length
    const written = this.begunEscape + this.#text.slice(at, at + LONGEST_ESCAPE - before)
    const length = endOf(escapes, written, 0)
    this.begunEscape = length > 0 ? '' : written.slice(0, endOf(BEGUN_ESCAPE, written, 0))
    if (length > 0) return at + length - before
    return this.begunEscape === written ? this.#text.length : this.#break(at + this.begunEscape.length - before)
  }

  /** The piece ends in the token. */
  #keep(): number {
    const { length } = this.#text
    this.#before += this.#text.slice(this.#start)
    this.#text = ''
    this.#start = 0
    this.#end = 0
    return length
  }

  #finishAt(end: number): number {
    this.#end = end
    if (this.begun) this.#finish(this.begun)
    return end
  }

  #finish(token: JsonToken, opener?: string): true {
    this.#rule = undefined
    this.begun = undefined
    this.token = token
    this.last = token
    if (opener) this.#closers.push(opener === '{' ? '}' : ']')
    if (token === 'closer') this.#closers.pop()
    if (this.#expected === 'anything') return true
    if (token === 'key') this.#expected = 'colon'
    else if (token === 'colon') this.#expected = 'value'
    else if (token === 'opener' || token === 'comma') this.#expected = this.#closers.at(-1) === '}' ? 'key' : 'item'
    else this.#expected = this.#closers.length > 0 ? 'comma' : 'nothing'
    if (this.#expected === 'nothing') this.status = 'whole'
    return true
  }

  #break(at: number): number {
    this.status = 'broken'
    return at
  }
}
