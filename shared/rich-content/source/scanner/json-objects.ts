import { parseJson } from '@quendal/kit/parse-json'
import { KIND_KEY } from '@quendal/rich-content/kind-key'

interface JsonObject {
  /** Right behind its closing brace. */
  readonly end: number
  /** The text that names its kind. */
  readonly kind?: string
}

/** An object or a list whose end hasn't been reached. */
interface Frame {
  readonly start: number
  readonly closer: string
  kind?: string
}

const SPACE = /[ \t\r\n]*/y
const SCALAR = /-?(?:0|[1-9]\d*)(?:\.\d+)?(?:[eE][+-]?\d+)?|true|false|null/y
const ESCAPE = /\\(?:["\\/bfnrt]|u[\da-fA-F]{4})/y

function endOf(pattern: RegExp, text: string, at: number): number {
  pattern.lastIndex = at
  return pattern.test(text) ? pattern.lastIndex : -1
}

/**
 * Says of any brace in a text whether a whole JSON object begins there. What was learnt about the objects inside a
 * broken one stays known, so nested objects with one mistake aren't read again from each of their lines.
 */
export class JsonObjects {
  readonly #text: string
  /** Many models leave a comma before a closing bracket. */
  readonly #takesTrailingCommas: boolean
  /** By where an object or a list begins. One that is broken is null. */
  readonly #known = new Map<number, JsonObject | null>()

  constructor(text: string, { trailingCommas = false }: { readonly trailingCommas?: boolean } = {}) {
    this.#text = text
    this.#takesTrailingCommas = trailingCommas
  }

  at(start: number): JsonObject | null {
    return this.#text[start] === '{' ? this.groupAt(start) : null
  }

  /** As `at`, for a list too. */
  groupAt(start: number): JsonObject | null {
    const closer = { '{': '}', '[': ']' }[this.#text.charAt(start)]
    if (!closer) return null
    if (!this.#known.has(start)) this.#read({ start, closer })
    return this.#known.get(start) ?? null
  }

  #read(first: Frame) {
    const { start } = first
    const open: Frame[] = [first]
    let at = start + 1
    /** Right behind an opening bracket, a comma or a value. */
    let behind: 'opener' | 'comma' | 'value' = 'opener'
    for (let frame = open.at(-1); frame; frame = open.at(-1)) {
      at = endOf(SPACE, this.#text, at)
      if ((behind !== 'comma' || this.#takesTrailingCommas) && this.#text[at] === frame.closer) {
        open.pop()
        at++
        this.#known.set(frame.start, { end: at, ...(frame.kind !== undefined && { kind: frame.kind }) })
        behind = 'value'
      } else if (behind === 'value') {
        if (this.#text[at] !== ',') break
        at++
        behind = 'comma'
      } else {
        const value = frame.closer === ']' ? at : this.#valueOfMember(frame, at)
        const bracket = this.#text[value]
        const isNew = (bracket === '{' || bracket === '[') && !this.#known.has(value)
        if (isNew) open.push({ start: value, closer: bracket === '{' ? '}' : ']' })
        at = isNew ? value + 1 : this.#valueEnd(value)
        if (at <= 0) break
        behind = isNew ? 'opener' : 'value'
      }
    }
    for (const { start: broken } of open) this.#known.set(broken, null)
  }

  /** Where the value of the member begins that begins here; -1 when none does. */
  #valueOfMember(frame: Frame, at: number): number {
    const keyEnd = this.#stringEnd(at)
    const colon = keyEnd === -1 ? -1 : endOf(SPACE, this.#text, keyEnd)
    if (this.#text[colon] !== ':') return -1
    const value = endOf(SPACE, this.#text, colon + 1)
    if (this.#stringAt(at, keyEnd) === KIND_KEY) {
      const end = this.#stringEnd(value)
      if (end === -1) delete frame.kind
      else frame.kind = this.#stringAt(value, end)
    }
    return value
  }

  /** Where a value ends that holds no others, or whose brackets are known; -1 when it is none. */
  #valueEnd(at: number): number {
    const char = this.#text[at]
    if (char === '"') return this.#stringEnd(at)
    if (char === '{' || char === '[') return this.#known.get(at)?.end ?? -1
    return at === -1 ? -1 : endOf(SCALAR, this.#text, at)
  }

  #stringEnd(start: number): number {
    if (this.#text[start] !== '"') return -1
    let at = start + 1
    for (; at < this.#text.length; at++) {
      const unit = this.#text.charCodeAt(at)
      if (unit === 0x22) return at + 1
      if (unit < 0x20) return -1
      if (unit !== 0x5c) continue
      const end = endOf(ESCAPE, this.#text, at)
      if (end === -1) return -1
      at = end - 1
    }
    return -1
  }

  #stringAt(start: number, end: number): string {
    const raw = this.#text.slice(start, end)
    return raw.includes('\\') ? String(parseJson(raw)) : raw.slice(1, -1)
  }
}
