import { formatBytes } from '@quendal/kit/format'
import { wholeStart } from '@quendal/kit/whole-characters'
import {
  type JsonText,
  jsonTextOf,
  layoutToDepth,
  layoutToDepthInSlices,
  parseExactly,
  readJsonText,
  readJsonTextInSlices,
  type Slices,
} from '../../source/json-text/format'
import { BEGINNING_CHARS, countLines, firstLines } from './lines'
import { pluralCount } from './plural-count'
import { findJsonTables, type JsonTable } from './tables'

/** A longer text is read and laid out in slices, after its first lines stand on the page. */
export const READ_AT_ONCE_CHARS = 200_000

const givenAway = new WeakMap<object, JsonDocument>()

/**
 * A JSON text with all that views need to know of it. Each of that is found out once, when somebody first asks. What
 * came as a value is a text from here on, so that both are read, changed and compared in one way.
 */
export class JsonDocument {
  #json: JsonText | undefined
  #value: { readonly exact: unknown } | undefined
  #plain: { readonly value: unknown; document?: JsonDocument } | undefined
  #tables: readonly JsonTable[] | undefined
  #metrics: string | undefined
  readonly #layouts = new Map<number, string>()
  #laying: { readonly level: number | undefined; readonly work: Slices<void> } | undefined

  constructor(readonly text: string) {}

  /** A text of which more is to come. It is shown as it stands, and never read. */
  static arriving(text: string): JsonDocument {
    const document = new JsonDocument(text)
    document.#json = { ...readJsonText(''), text }
    return document
  }

  /** A long value that a document gave away leads back to it, and needs not be written again. */
  static ofValue(value: unknown): JsonDocument {
    const known = typeof value === 'object' && value !== null ? givenAway.get(value) : undefined
    return known ?? new JsonDocument(value === undefined ? '' : jsonTextOf(value))
  }

  get json(): JsonText {
    this.#json ??= readJsonText(this.text)
    return this.#json
  }

  get isValid(): boolean {
    return this.json.fault === undefined
  }

  /** With numbers that keep their digits. Nothing for a text that is no JSON. */
  get value(): unknown {
    this.#value ??= { exact: this.isValid ? parseExactly(this.json) : undefined }
    return this.#value.exact
  }

  /** As the engine reads it, for code that knows nothing of exact numbers. */
  get plainValue(): unknown {
    if (!this.#plain) {
      const value = this.json.hasLongNumbers && this.isValid ? JSON.parse(this.text.trim()) : this.value
      const isLong = this.text.length > READ_AT_ONCE_CHARS
      if (isLong && typeof value === 'object' && value !== null) givenAway.set(value, this)
      this.#plain = { value }
    }
    return this.#plain.value
  }

  /** What is left of the text where only its plain value was kept. */
  get asPlain(): JsonDocument {
    const { plainValue } = this
    const plain = this.#plain ?? { value: plainValue }
    plain.document ??= new JsonDocument(jsonTextOf(plainValue))
    return plain.document
  }

  get tables(): readonly JsonTable[] {
    this.#tables ??= this.isValid ? findJsonTables(this.value) : []
    return this.#tables
  }

  /** With a line for each member; a text that is no JSON as it stands. */
  get prettyText(): string {
    return this.layout(this.json.depth)
  }

  get metrics(): string {
    this.#metrics ??= `${pluralCount(countLines(this.prettyText), 'line')} · ${formatBytes(byteLength(this.prettyText))}`
    return this.#metrics
  }

  layout(level: number): string {
    if (!this.isValid) return this.text
    const known = this.#layouts.get(level)
    if (known !== undefined) return known
    return this.#keepLayout(level, layoutToDepth(this.json, level))
  }

  /** Whether that layout can be had without a pause. */
  isLaidOut(level = this.#json?.depth): boolean {
    if (this.text.length <= READ_AT_ONCE_CHARS) return true
    return this.#json?.fault !== undefined || (level !== undefined && this.#layouts.has(level))
  }

  *readInSlices(): Slices<void> {
    this.#json ??= yield* readJsonTextInSlices(this.text)
  }

  /** Prepares a layout, by default that of all levels. Who asks for the same one meanwhile shares the work. */
  layInSlices(level?: number): Slices<void> {
    if (!this.#laying || this.#laying.level !== level) this.#laying = { level, work: this.#layInSlices(level) }
    return this.#laying.work
  }

  *#layInSlices(level: number | undefined): Slices<void> {
    yield* this.readInSlices()
    const asked = level ?? this.json.depth
    if (!this.isLaidOut(asked)) this.#keepLayout(asked, yield* layoutToDepthInSlices(this.json, asked))
    this.#laying = undefined
  }

  /** What of a long text can be shown before it is read. */
  firstLines(count: number): string {
    const beginning = wholeStart(this.text, BEGINNING_CHARS)
    const json = readJsonText(beginning)
    const isBroken = json.fault !== undefined && !isCutOff(beginning.slice(json.fault.offset))
    return firstLines((!isBroken && layoutToDepth(json, Number.POSITIVE_INFINITY)) || beginning, count)
  }

  /** Only the full layout and the last other one are kept. */
  #keepLayout(level: number, text: string): string {
    for (const other of this.#layouts.keys()) if (other !== this.json.depth) this.#layouts.delete(other)
    this.#layouts.set(level, text)
    return text
  }
}

/** Whether what can't be read may be the beginning of a token. */
const isCutOff = (rest: string) => (rest.startsWith('"') ? !rest.includes('\n') : !/\s/.test(rest))

const byteLength = (text: string) => new Blob([text]).size

const isBracket = (code: number) => code === 0x7b || code === 0x7d || code === 0x5b || code === 0x5d

/** Whether two texts are the same but for white space. A text that is no JSON is the same as none but itself. */
export function sameJson(one: JsonDocument, other: JsonDocument): boolean {
  if (one === other || one.text === other.text) return true
  if (one.json.fault || other.json.fault || one.json.count !== other.json.count) return false
  const [a, b] = [one.json, other.json]
  for (let token = 0; token < a.count; token++) {
    const [from, start] = [a.starts[token] ?? 0, b.starts[token] ?? 0]
    const code = a.text.charCodeAt(from)
    if (code !== b.text.charCodeAt(start)) return false
    if (!isBracket(code) && a.text.slice(from, a.links[token]) !== b.text.slice(start, b.links[token])) return false
  }
  return true
}
