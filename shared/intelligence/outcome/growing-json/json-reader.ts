import { JsonReader, type JsonToken } from '@quendal/rich-content/json-text/reader/json-reader'
import { isJsonNumber, MENDABLE_JSON } from '@quendal/rich-content/json-text/reader/rules'
import { stringText } from '@quendal/rich-content/json-text/reader/string-text'
import { type Member, OpenContainer } from './container'

/** What a text holds so far, made when somebody asks for it. */
export interface ClosedValue {
  readonly type: 'object' | 'array' | 'primitive'
  read(): unknown
}

/** `none`: no value can be read yet. `slow`: the text isn't plain JSON, and has to be read as a whole. */
export type Closing = ClosedValue | 'none' | 'slow'

const WORDS = new Map([
  ['true', true],
  ['false', false],
  ['null', null],
  ['True', true],
  ['False', false],
  ['None', null],
])

/** Those of Python only count when they may be repaired. */
const isOfPython = (word: string) => /^[A-Z]/.test(word)

const BEGUN_NUMBER = /^-?(?:(?:0|[1-9]\d*)(?:\.|(?:\.\d+)?e[+-]?)?)?$/i

const scalar = (value: unknown): ClosedValue => ({ type: 'primitive', read: () => value })

/** Reads JSON that arrives piece by piece, each character once, and can always say what it holds so far. */
export class IncrementalJsonReader {
  readonly #json = new JsonReader(MENDABLE_JSON)
  /** There were small mistakes that only count as read when they may be repaired. */
  #needsRepair = false
  #open: OpenContainer | undefined
  #rootIsList = false
  #value: unknown
  /** What was there at the last comma. */
  #atComma: { readonly container: OpenContainer; readonly size: number } | undefined

  /** Whether there was anything but white space. */
  get hasContent(): boolean {
    const { last, begun, status } = this.#json
    return last !== undefined || begun !== undefined || status === 'broken'
  }

  feed(piece: string): void {
    const json = this.#json
    const text = this.hasContent ? piece : piece.trimStart()
    for (let at = 0; at < text.length && json.status !== 'broken'; ) {
      const { last } = json
      at = json.read(text, at)
      if (json.token) this.#take(json.token, text[at - 1], last)
    }
  }

  #take(token: JsonToken, sign: string | undefined, last: JsonToken | undefined) {
    const { raw } = this.#json
    switch (token) {
      case 'opener':
        if (!this.#open) this.#rootIsList = sign === '['
        this.#open = new OpenContainer(sign === '[', this.#open)
        break
      case 'closer': {
        const ended = this.#open
        this.#needsRepair ||= last === 'comma'
        this.#open = ended?.parent
        this.#add(ended?.valueWith(ended.size))
        break
      }
      case 'comma':
        if (this.#open) this.#atComma = { container: this.#open, size: this.#open.size }
        break
      case 'key':
        if (this.#open) this.#open.key = stringText(raw.slice(1, -1))
        break
      case 'string':
        this.#add(stringText(raw.slice(1, -1)))
        break
      case 'scalar':
        this.#needsRepair ||= isOfPython(raw)
        this.#add(WORDS.has(raw) ? WORDS.get(raw) : Number(raw))
    }
  }

  #add(value: unknown) {
    if (this.#open) this.#open.add(value)
    else this.#value = value
  }

  /**
   * The value as it would be if it ended here. With repairs, a member that may still grow is left out when there are
   * others before it.
   */
  closeValue(repairEnabled: boolean): Closing {
    const { status, begun, last, raw, begunEscape } = this.#json
    if (status === 'broken' || (this.#needsRepair && !repairEnabled)) return 'slow'
    const open = this.#open
    if (begun === 'key' || begun === 'string') {
      const text = textSoFar(raw, begunEscape, repairEnabled)
      if (!text) return this.#cutBack(repairEnabled) ?? 'none'
      if (!open) return { type: 'primitive', read: text }
      const { key } = open
      return this.#whole(open, () => (begun === 'key' ? { key: text(), value: null } : { key, value: text() }))
    }
    if (!begun && open) {
      const { key } = open
      if (last === 'colon') return this.#whole(open, () => ({ key, value: '' }))
      if (last === 'comma' || last === 'closer') return this.#whole(open)
    }
    const cut = this.#cutBack(repairEnabled)
    if (cut) return cut
    if (begun) {
      const value = scalarSoFar(raw, repairEnabled)
      if (value === 'none' || value === 'slow') return value
      if (!open) return scalar(value)
      const { key } = open
      return this.#whole(open, () => ({ key, value }))
    }
    if (last === undefined || last === 'key') return 'none'
    return open ? this.#whole(open) : this.#finished()
  }

  #finished(): ClosedValue {
    const value = this.#value
    return this.#json.last === 'closer' ? { type: this.#rootType, read: () => value } : scalar(value)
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

/** Undefined when an escape has begun that says nothing yet. A code unit's counts as written when it may be repaired. */
function textSoFar(raw: string, begunEscape: string, repairEnabled: boolean): (() => string) | undefined {
  if (begunEscape === '') return () => stringText(raw.slice(1).trimEnd())
  return repairEnabled && begunEscape !== '\\'
    ? () => stringText(raw.slice(1, -begunEscape.length)) + begunEscape
    : undefined
}

function scalarSoFar(raw: string, repairEnabled: boolean): number | boolean | null | 'none' | 'slow' {
  const word = WORDS.get(raw)
  if (word !== undefined) return isOfPython(raw) && !repairEnabled ? 'slow' : word
  if (/^[a-z]/i.test(raw)) return 'none'
  if (isJsonNumber(raw)) return Number(raw)
  if (!BEGUN_NUMBER.test(raw)) return 'slow'
  return repairEnabled && raw.endsWith('.') ? Number(raw.slice(0, -1)) : 'none'
}
