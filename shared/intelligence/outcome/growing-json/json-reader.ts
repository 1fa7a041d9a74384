import { JSON_ESCAPES } from '@quendal/kit/json-escapes'
import { type Member, OpenContainer } from './container'

/** What a text holds so far, made when somebody asks for it. */
export interface ClosedValue {
  readonly type: 'object' | 'array' | 'primitive'
  read(): unknown
}

/** `none`: no value can be read yet. `slow`: the text isn't plain JSON, and has to be read as a whole. */
export type Closing = ClosedValue | 'none' | 'slow'

type Expected =
  | 'value'
  | 'value or closer'
  | 'key'
  | 'key or closer'
  | 'colon'
  | 'comma or closer'
  /** The value is whole. */
  | 'nothing'

interface StringToken {
  readonly kind: 'string'
  readonly isKey: boolean
  text: string
  /** The length that stays when white space at the end is cut. White space that was written as an escape isn't cut. */
  solid: number
  /** An escape that isn't whole yet, from its backslash. */
  escape: string
}

type Token = StringToken | { readonly kind: 'number'; text: string } | { readonly kind: 'literal'; text: string }

const LITERALS = new Map<string, unknown>([
  ['true', true],
  ['false', false],
  ['null', null],
])

/** The same words in Python, which models mix up. */
const REPAIRED_LITERALS = new Map<string, unknown>([
  ['True', true],
  ['False', false],
  ['None', null],
])

const WORDS = new Map([...LITERALS, ...REPAIRED_LITERALS])

/** All but quotes, backslashes and control characters. */
const PLAIN_RUN = /[ !#-[\]-\uffff]*/y
const NUMBER_RUN = /[-+.\deE]*/y
const LETTERS = /[a-z]*/iy
const SPACES = /[ \t\n\r]*/y
const ANY_SPACES = /\s*/y

const WHOLE_NUMBER = /^-?(?:0|[1-9]\d*)(?:\.\d+)?(?:e[+-]?\d+)?$/i
const BEGUN_NUMBER = /^-?(?:(?:0|[1-9]\d*)(?:\.|(?:\.\d+)?e[+-]?)?)?$/i

function runAt(pattern: RegExp, text: string, at: number): string {
  pattern.lastIndex = at
  return pattern.exec(text)?.[0] ?? ''
}

const scalar = (value: unknown): ClosedValue => ({ type: 'primitive', read: () => value })

/** Reads JSON that arrives piece by piece, each character once, and can always say what it holds so far. */
export class IncrementalJsonReader {
  #isDead = false
  /** There were small mistakes. With repairs the text can still be read, without them it can't. */
  #needsRepair = false
  #open: OpenContainer | undefined
  #rootIsList = false
  #expected: Expected = 'value'
  /** The last thing that was read before the current place. */
  #last: 'nothing' | 'scalar' | 'key' | 'colon' | 'comma' | 'opener' | 'closer' = 'nothing'
  #token: Token | undefined
  #value: unknown
  /** The container at the last comma, and how many members it had. */
  #atComma: { readonly container: OpenContainer; readonly size: number } | undefined

  /** Whether there was anything but white space. */
  get hasContent(): boolean {
    return this.#isDead || this.#last !== 'nothing' || this.#token !== undefined
  }

  feed(text: string): void {
    for (let at = 0; at < text.length && !this.#isDead; ) {
      const token = this.#token
      if (token?.kind === 'string') at = this.#readString(token, text, at)
      else if (token) at = this.#readWord(token, text, at)
      else {
        at += runAt(this.hasContent ? SPACES : ANY_SPACES, text, at).length
        if (at < text.length) at = this.#begin(text[at] ?? '', at)
      }
    }
  }

  #readString(token: StringToken, text: string, from: number): number {
    if (token.escape !== '') return this.#readEscape(token, text[from] ?? '', from)
    const run = runAt(PLAIN_RUN, text, from)
    token.text += run
    const at = from + run.length
    if (text[at] === '"') {
      this.#token = undefined
      if (token.isKey) this.#endKey(token.text)
      else this.#add(token.text, 'scalar')
    } else if (text[at] === '\\') token.escape = '\\'
    else if (at < text.length) this.#isDead = true
    return at + 1
  }

  #readEscape(token: StringToken, character: string, at: number): number {
    const read = token.escape + character
    const escaped = read.length === 2 ? JSON_ESCAPES[character] : undefined
    if (escaped !== undefined) this.#addEscaped(token, escaped)
    else if (/^\\u[\da-f]{4}$/i.test(read)) {
      this.#addEscaped(token, String.fromCharCode(Number.parseInt(read.slice(2), 16)))
    } else if (/^\\u[\da-f]*$/i.test(read)) token.escape = read
    else this.#isDead = true
    return at + 1
  }

  #addEscaped(token: StringToken, character: string) {
    token.text += character
    token.solid = token.text.length
    token.escape = ''
  }

  #endKey(key: string) {
    if (this.#open) this.#open.key = key
    this.#expected = 'colon'
    this.#last = 'key'
  }

  #readWord(token: Exclude<Token, StringToken>, text: string, from: number): number {
    const run = runAt(token.kind === 'number' ? NUMBER_RUN : LETTERS, text, from)
    token.text += run
    const at = from + run.length
    const isLiteral = token.kind === 'literal'
    const isWhole = isLiteral ? WORDS.has(token.text) : at < text.length && WHOLE_NUMBER.test(token.text)
    if (isWhole) {
      this.#token = undefined
      this.#needsRepair ||= REPAIRED_LITERALS.has(token.text)
      this.#add(isLiteral ? WORDS.get(token.text) : Number(token.text), 'scalar')
    } else if (at < text.length || (isLiteral && ![...WORDS.keys()].some((word) => word.startsWith(token.text)))) {
      this.#isDead = true
    }
    return at
  }

  /** Reads the first character of the next piece, and answers where to read on. */
  #begin(character: string, at: number): number {
    const expected = this.#expected
    const takesValue = expected === 'value' || expected === 'value or closer'
    const takesKey = expected === 'key' || expected === 'key or closer'
    if (character === '"' && (takesValue || takesKey)) {
      this.#token = { kind: 'string', isKey: takesKey, text: '', solid: 0, escape: '' }
    } else if (takesValue && /[-\d]/.test(character)) {
      this.#token = { kind: 'number', text: '' }
      return at
    } else if (takesValue && /[tfnTFN]/.test(character)) {
      this.#token = { kind: 'literal', text: '' }
      return at
    } else if (takesValue && (character === '{' || character === '[')) this.#beginContainer(character === '[')
    else if (character === ':' && expected === 'colon') {
      this.#expected = 'value'
      this.#last = 'colon'
    } else if (character === ',' && expected === 'comma or closer' && this.#open) {
      this.#atComma = { container: this.#open, size: this.#open.size }
      this.#expected = this.#open.isList ? 'value' : 'key'
      this.#last = 'comma'
    } else if (this.#open && character === (this.#open.isList ? ']' : '}') && this.#mayClose) {
      this.#needsRepair ||= this.#last === 'comma'
      this.#endContainer()
    } else this.#isDead = true
    return at + 1
  }

  get #mayClose(): boolean {
    return this.#expected.endsWith('closer') || this.#last === 'comma'
  }

  #beginContainer(isList: boolean) {
    if (!this.#open) this.#rootIsList = isList
    this.#open = new OpenContainer(isList, this.#open)
    this.#expected = isList ? 'value or closer' : 'key or closer'
    this.#last = 'opener'
  }

  #endContainer() {
    const ended = this.#open
    this.#open = ended?.parent
    this.#add(ended?.valueWith(ended.size), 'closer')
  }

  #add(value: unknown, last: 'scalar' | 'closer') {
    this.#last = last
    if (this.#open) this.#open.add(value)
    else this.#value = value
    this.#expected = this.#open ? 'comma or closer' : 'nothing'
  }

  /**
   * The value as it would be if it ended here. With repairs, a member that may still grow is left out when there are
   * others before it.
   */
  closeValue(repairEnabled: boolean): Closing {
    if (this.#isDead || (this.#needsRepair && !repairEnabled)) return 'slow'
    const token = this.#token
    const open = this.#open
    if (token?.kind === 'string') {
      const text = textSoFar(token, repairEnabled)
      if (!text) return this.#cutBack(repairEnabled) ?? 'none'
      if (!open) return { type: 'primitive', read: text }
      const { key } = open
      return this.#whole(open, () => (token.isKey ? { key: text(), value: null } : { key, value: text() }))
    }
    if (!token && open) {
      const { key } = open
      if (this.#last === 'colon') return this.#whole(open, () => ({ key, value: '' }))
      if (this.#last === 'comma' || this.#last === 'closer') return this.#whole(open)
    }
    const cut = this.#cutBack(repairEnabled)
    if (cut) return cut
    if (token?.kind === 'literal' || this.#last === 'key') return 'none'
    if (token) {
      const number = numberSoFar(token.text, repairEnabled)
      if (typeof number !== 'number') return number
      if (!open) return scalar(number)
      const { key } = open
      return this.#whole(open, () => ({ key, value: number }))
    }
    if (open) return this.#whole(open)
    return this.#last === 'nothing' ? 'none' : this.#finished()
  }

  #finished(): ClosedValue {
    const value = this.#value
    return this.#last === 'closer' ? { type: this.#rootType, read: () => value } : scalar(value)
  }

  get #rootType() {
    return this.#rootIsList ? 'array' : 'object'
  }

  #cutBack(repairEnabled: boolean): ClosedValue | undefined {
    const cut = this.#atComma
    if (!repairEnabled || !cut || !this.#open) return undefined
    return { type: this.#rootType, read: () => cut.container.wholeWith(cut.size) }
  }

  #whole(open: OpenContainer, more?: () => Member): ClosedValue {
    const { size } = open
    return { type: this.#rootType, read: () => open.wholeWith(size, more?.()) }
  }
}

/**
 * The text so far; undefined while an escape is unfinished. With repairs, one that has more than its backslash is taken
 * as it is written.
 */
function textSoFar(token: StringToken, repairEnabled: boolean): (() => string) | undefined {
  const { text, solid, escape: begun } = token
  if (begun === '') return () => text.slice(0, solid) + text.slice(solid).trimEnd()
  return repairEnabled && begun !== '\\' ? () => text + begun : undefined
}

function numberSoFar(text: string, repairEnabled: boolean): number | 'none' | 'slow' {
  if (WHOLE_NUMBER.test(text)) return Number(text)
  if (!BEGUN_NUMBER.test(text)) return 'slow'
  return repairEnabled && text.endsWith('.') ? Number(text.slice(0, -1)) : 'none'
}
