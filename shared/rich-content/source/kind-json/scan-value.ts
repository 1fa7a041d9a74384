export type Notation = 'json' | 'python' | 'js'

type ValueScan =
  | { readonly status: 'complete'; readonly end: number }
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

const WORDS: Readonly<Record<Notation, readonly string[]>> = {
  json: ['true', 'false', 'null'],
  python: ['True', 'False', 'None', 'true', 'false', 'null'],
  js: ['true', 'false', 'null', 'undefined', 'NaN', 'Infinity'],
}

const BLANKS = /[ \t\n\r]*/y
const NUMBER = /[\deE.+-]+/y
const WORD = /[A-Za-z_$][\w$]*/y

/** Reads one value, as far as it goes. Commas before closing brackets are taken in all notations but JSON. */
export const scanJsonValue = (text: string, notation: Notation = 'json', start = 0): ValueScan =>
  new ValueScans(text, notation).at(start)

interface Frame {
  readonly start: number
  readonly closer: '}' | ']'
}

/**
 * Reads the values that begin at many places of one text. What was learnt about the objects and lists inside one stays
 * known, so nested ones with one mistake aren't read again from each of their brackets.
 */
export class ValueScans {
  readonly #text: string
  readonly #notation: Notation
  /** By where an object or a list begins. */
  readonly #known = new Map<number, ValueScan>()

  constructor(text: string, notation: Notation = 'json') {
    this.#text = text
    this.#notation = notation
  }

  at(start: number): ValueScan {
    const known = this.#known.get(start)
    if (known) return known
    const open: Frame[] = []
    const scan = this.#read(start, open)
    for (const frame of open) this.#known.set(frame.start, scan)
    return scan
  }

  #read(start: number, open: Frame[]): ValueScan {
    const text = this.#text
    const isJson = this.#notation === 'json'
    let expected = 'value' as 'value' | 'item' | 'key' | 'colon' | 'comma'
    let isEmpty = false
    let cut = start
    let at = start

    const endOf = (pattern: RegExp) => {
      pattern.lastIndex = at
      return pattern.test(text) ? pattern.lastIndex : at
    }
    const broken = (place = at): ValueScan => ({
      status: 'broken',
      at: place,
      cut,
      prose: !/[{}[\]:,"'\d.+-]/.test(text.charAt(place)),
    })
    const finish = (end: number) => {
      expected = 'comma'
      at = end
      cut = end
    }

    for (;;) {
      at = endOf(BLANKS)
      if (at >= text.length) return { status: 'prefix' }
      const char = text.charAt(at)
      const isBehindOpener = isEmpty
      isEmpty = false

      if ((char === '}' || char === ']') && (expected === 'comma' || expected === 'item' || expected === 'key')) {
        const mayClose = expected === 'comma' || !isJson || isBehindOpener
        if (open.at(-1)?.closer !== char || !mayClose) return broken()
        const scan: ValueScan = { status: 'complete', end: at + 1 }
        this.#known.set(open.pop()?.start ?? start, scan)
        if (open.length === 0) return scan
        finish(scan.end)
      } else if (expected === 'comma') {
        if (char !== ',') return broken()
        finish(at + 1)
        expected = open.at(-1)?.closer === '}' ? 'key' : 'item'
      } else if (expected === 'colon') {
        if (char !== ':') return broken()
        at++
        expected = 'value'
      } else if (char === '"' || (char === "'" && !isJson)) {
        const string = readString(text, at)
        if (!string) return { status: 'prefix' }
        if (!string.isClosed) return broken(string.end)
        if (expected === 'key') {
          expected = 'colon'
          at = string.end
        } else {
          finish(string.end)
        }
      } else if (expected === 'key') {
        const end = this.#notation === 'js' ? endOf(WORD) : at
        if (end === at) return broken()
        if (end === text.length) return { status: 'prefix' }
        expected = 'colon'
        at = end
      } else if (char === '{' || char === '[') {
        const known = this.#known.get(at)
        if (known && known.status !== 'complete') return known
        if (!known) open.push({ start: at, closer: char === '{' ? '}' : ']' })
        finish(known?.end ?? at + 1)
        if (known) continue
        expected = char === '{' ? 'key' : 'item'
        isEmpty = true
      } else if (/[-\d]/.test(char)) {
        const end = endOf(NUMBER)
        if (end === text.length) return { status: 'prefix' }
        finish(end)
      } else {
        const end = endOf(WORD)
        const word = text.slice(at, end)
        const words = WORDS[this.#notation]
        if (word && end === text.length && words.some((known) => known.startsWith(word))) return { status: 'prefix' }
        if (!words.includes(word)) return broken()
        finish(end)
      }
    }
  }
}

/** Where the string ends that begins at the offset, or the line end that breaks it; nothing when the text ends first. */
function readString(text: string, start: number): { readonly end: number; readonly isClosed: boolean } | undefined {
  const quote = text.charCodeAt(start)
  for (let at = start + 1; at < text.length; at++) {
    const unit = text.charCodeAt(at)
    if (unit === quote) return { end: at + 1, isClosed: true }
    if (unit === 0x0a || unit === 0x0d) return { end: at, isClosed: false }
    if (unit === 0x5c) at++
  }
  return undefined
}
