import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { JsonReader } from './json-reader'
import { type JsonRules, NOTATIONS, type Notation, STRICT_JSON } from './rules'
import { stringText } from './string-text'

interface WholeValue {
  readonly status: 'complete'
  /** Right behind its last character. */
  readonly end: number
  /** The text that names its kind. */
  readonly kind?: string
}

type ValueScan =
  | WholeValue
  /** The text ends inside the value. */
  | { readonly status: 'prefix' }
  | {
      readonly status: 'broken'
      /** The character that cannot go on with the value. */
      readonly at: number
      /** Right behind the last complete piece before it. */
      readonly cut: number
      /** Whether the character looks like the beginning of ordinary text. */
      readonly prose: boolean
    }

/** Reads one value, as far as it goes. */
export const scanJsonValue = (text: string, notation: Notation = 'json', start = 0): ValueScan =>
  new JsonValues(text, NOTATIONS[notation]).at(start)

const KIND = `"${KIND_KEY}"`

/** An object or a list whose end hasn't been reached. */
interface Frame {
  readonly start: number
  kind: string | undefined
}

/**
 * Says how far the objects and lists reach that begin at any places of one text. What was learnt about those inside one
 * stays known, so nested ones with one mistake aren't read again from each of their brackets.
 */
export class JsonValues {
  readonly #text: string
  readonly #rules: JsonRules
  /** By where an object or a list begins. */
  readonly #known = new Map<number, ValueScan>()

  constructor(text: string, rules = STRICT_JSON) {
    this.#text = text
    this.#rules = rules
  }

  at(start: number): ValueScan {
    const known = this.#known.get(start)
    if (known) return known
    const open: Frame[] = []
    const scan = this.#read(start, open)
    for (const frame of open) this.#known.set(frame.start, scan)
    return scan
  }

  /** The object that begins there, if it is whole. */
  objectAt(start: number): WholeValue | undefined {
    return this.#text[start] === '{' ? this.groupAt(start) : undefined
  }

  /** As above, for a list too. */
  groupAt(start: number): WholeValue | undefined {
    const scan = this.#text[start] === '{' || this.#text[start] === '[' ? this.at(start) : undefined
    return scan?.status === 'complete' ? scan : undefined
  }

  #read(start: number, open: Frame[]): ValueScan {
    const text = this.#text
    const json = new JsonReader(this.#rules)
    let cut = start
    let namesKind = false
    let at = json.read(text, start)
    for (; json.token; at = json.read(text, at)) {
      const { token } = json
      if (token === 'colon') continue
      if (token === 'key') {
        namesKind = stringText(json.raw) === KIND
        continue
      }
      const named = namesKind ? open.at(-1) : undefined
      if (named) named.kind = token === 'string' ? stringText(json.raw.slice(1, -1)) : undefined
      namesKind = false
      if (token === 'closer') {
        const frame = open.pop()
        const kind = frame?.kind
        const scan: WholeValue =
          kind === undefined ? { status: 'complete', end: at } : { status: 'complete', end: at, kind }
        this.#known.set(frame?.start ?? start, scan)
        if (open.length === 0) return scan
      } else if (token === 'opener') {
        const known = this.#known.get(at - 1)
        if (known && known.status !== 'complete') return known
        if (known) {
          json.skipGroup()
          at = known.end
        } else open.push({ start: at - 1, kind: undefined })
      }
      cut = at
    }
    if (json.status !== 'broken') return { status: 'prefix' }
    return { status: 'broken', at, cut, prose: !/[{}[\]:,"'\d.+-]/.test(text.charAt(at)) }
  }
}
