export interface StringRule {
  readonly quote: string
  /** What may stand in it besides the quote and backslashes. */
  readonly run: RegExp
}

/** A number or a word. */
export interface ScalarRule {
  /** The signs that go on with it. */
  readonly run: RegExp
  /** Whether the text is one; of a text that may go on, whether it can still become one. */
  readonly fits: (text: string, isWhole: boolean) => boolean
}

/** What a reader takes for JSON, or for something like it. Patterns go on where the reader stands, and may match nothing. */
export interface JsonRules {
  /** What is passed over between tokens besides the white space of JSON. */
  readonly others?: RegExp
  /** By the quotes that open them. */
  readonly strings: Readonly<Record<string, StringRule>>
  readonly escapes: RegExp
  /** What begins with this sign, if anything may. As a key it is a name without quotes. */
  scalar(first: string, isKey: boolean): ScalarRule | undefined
  /** A comma may stand before a closing bracket. */
  readonly lastCommas?: true
  /** Tokens may come in any order, and nothing ends with the last bracket. */
  readonly anyOrder?: true
}

export const inDoubleQuotes = (run: RegExp): JsonRules['strings'] => ({ '"': { quote: '"', run } })

export const JSON_ESCAPE = /\\(?:["\\/bfnrt]|u[\da-fA-F]{4})/y
/** A backslash takes the next sign with it, whatever that is. */
const ANY_ESCAPE = /\\./sy

const NUMBER_RUN = /[-+.\deE]*/y
const JSON_NUMBER = /^-?(?:0|[1-9]\d*)(?:\.\d+)?(?:[eE][+-]?\d+)?$/

export const isJsonNumber = (text: string): boolean => JSON_NUMBER.test(text)

const STRICT_NUMBER: ScalarRule = { run: NUMBER_RUN, fits: (text, isWhole) => !isWhole || isJsonNumber(text) }
const ANY_NUMBER: ScalarRule = { run: NUMBER_RUN, fits: () => true }

const WORD_RUN = /[\w$]*/y
const WORDS = ['true', 'false', 'null']
const PYTHON_WORDS = ['True', 'False', 'None']

const oneOf = (words: readonly string[]): ScalarRule => ({
  run: WORD_RUN,
  fits: (text, isWhole) => (isWhole ? words.includes(text) : words.some((word) => word.startsWith(text))),
})

const scalars =
  (number: ScalarRule, word: ScalarRule, name?: ScalarRule): JsonRules['scalar'] =>
  (first, isKey) =>
    /[-\d]/.test(first) ? (isKey ? undefined : number) : /[A-Za-z_$]/.test(first) ? (isKey ? name : word) : undefined

/** JSON to the letter. */
export const STRICT_JSON: JsonRules = {
  // All but quotes, backslashes and control characters.
  strings: inDoubleQuotes(/[ !#-[\]-\uffff]*/y),
  escapes: JSON_ESCAPE,
  scalar: scalars(STRICT_NUMBER, oneOf(WORDS)),
}

/** Many models leave a comma before a closing bracket. */
export const NEARLY_JSON: JsonRules = { ...STRICT_JSON, lastCommas: true }

/** They also mix up the words of JSON and Python. */
export const MENDABLE_JSON: JsonRules = {
  ...NEARLY_JSON,
  scalar: scalars(STRICT_NUMBER, oneOf([...WORDS, ...PYTHON_WORDS])),
}

/** Finds strings and brackets in what may not be JSON at all. Everything else counts as blank. */
export const BRACKETS_ALONE: JsonRules = {
  others: /[^"{}[\],]*/y,
  strings: inDoubleQuotes(/[^"\\]*/y),
  escapes: ANY_ESCAPE,
  scalar: () => undefined,
  anyOrder: true,
}

export type Notation = 'json' | 'python' | 'js'

const IN_DOUBLE_QUOTES = inDoubleQuotes(/[^"\\\n\r]*/y)
const IN_ANY_QUOTES = { ...IN_DOUBLE_QUOTES, "'": { quote: "'", run: /[^'\\\n\r]*/y } }

const BASE = { escapes: ANY_ESCAPE }

/** Values as answers write them: a number or an escape that JSON refuses ends none of them. */
export const NOTATIONS: Readonly<Record<Notation, JsonRules>> = {
  json: { ...BASE, strings: IN_DOUBLE_QUOTES, scalar: scalars(ANY_NUMBER, oneOf(WORDS)) },
  python: {
    ...BASE,
    strings: IN_ANY_QUOTES,
    scalar: scalars(ANY_NUMBER, oneOf([...WORDS, ...PYTHON_WORDS])),
    lastCommas: true,
  },
  js: {
    ...BASE,
    strings: IN_ANY_QUOTES,
    scalar: scalars(ANY_NUMBER, oneOf([...WORDS, 'undefined', 'NaN', 'Infinity']), { run: WORD_RUN, fits: () => true }),
    lastCommas: true,
  },
}
