// Mends the TeX in the texts of a math problem. Agents write it into JSON with too few backslashes, and mix it with the
// ways in which formulas are typed by hand.
import { isRecord } from '@quendal/kit/unknown-value'
import { NextPlaces } from '@quendal/rich-content/next-places'
import { SetAside } from '@quendal/rich-content/set-aside'

/**
 * JSON reads the first letter of some commands as an escape. Each pattern finds what is left of one; `start` puts its
 * beginning back.
 */
const EATEN: readonly { readonly pattern: RegExp; readonly start: string }[] = [
  { pattern: /\t(?=ext)/gi, start: '\\t' },
  { pattern: /\n(?=(?:abla|eg|eq|u|atural|egthinspace|eqslant)(?![a-z]))/g, start: '\\n' },
  { pattern: /\r(?=(?:ho|ight|ightarrow|angle)(?![a-z]))/g, start: '\\r' },
  { pattern: /\f(?=(?:rac|orall)(?![a-z]))/g, start: '\\f' },
]

/** Restores such commands between dollar signs. Elsewhere a line break is just a line break. */
const fixLatexEscapeSequences = (text: string): string =>
  text.replace(/\$\$?[^$]+\$\$?/g, (formula) =>
    EATEN.reduce((mended, { pattern, start }) => mended.replace(pattern, () => start), formula),
  )

/** Of `x^2/4`, `1.5/2` and `1/2^n` the two numbers next to the stroke are no fraction by themselves. */
const FRACTION = /\\frac\{|\}|(?<![\w^.]|\^-)(\d+)\/(\d+)(?!\d|\.\d|\^)/g

/** `3/4` as a fraction, unless it stands in braces, where it may be anything. */
function convertFractionsToLatex(text: string): string {
  const braces = new NextPlaces(text)
  let isInFraction = false
  return text.replace(FRACTION, (token: string, top?: string, bottom?: string, at = 0) => {
    if (top === undefined) {
      isInFraction = token !== '}'
      return token
    }
    const end = at + token.length
    const isInBraces = braces.of('}', end) < braces.of('{', end)
    return isInFraction || isInBraces ? token : `\\frac{${top}}{${bottom}}`
  })
}

/** Room around each `=` that has none, and is no part of `<=`, `:=` and the like. */
const normalizeEqualsSpacing = (text: string): string => text.replace(/([^\\=\s<>!:])=([^=\s])/g, '$1 = $2')

/** `x**2` as a power and, in a text with TeX, a lone `*` as a dot. One that begins a line marks a list. */
function fixCommonLatexIssues(text: string): string {
  const mended = text.replace(/(?<=\w)\*\*(\d+)/g, '^{$1}')
  return mended.includes('\\') ? mended.replace(/(?<=\S[^\S\n]+)\*(?=\s)/g, '\\cdot') : mended
}

/** Their slashes and signs are no mathematics. */
const ADDRESSES_AND_DATES = [
  /(?<![\w+.-])[a-z][\w+.-]*:\/\/\S+/gi,
  /(?<![\w.-])[\w-]+(?:\.[\w-]+)*\.[a-z]{2,}[/?]\S*/gi,
  /\?\w+=\S*/g,
  /(?<![\d/])\d+(?:\/\d+){2,}/g,
  // "Open 24/7" beside words; in `x = 24/7` it is a fraction.
  /(?<=\p{L}{2}\s)24\/7(?!\d)|(?<![\d.=+*-]\s?)24\/7(?=\s\p{L}{2})/gu,
]

const STEPS = { convertFractionsToLatex, normalizeEqualsSpacing, fixCommonLatexIssues }

export function normalizeLaTeX<Value>(text: Value, { fixEscapeSequences = true } = {}): Value | string {
  if (typeof text !== 'string' || text === '') return text
  const others = new SetAside('\ue004')
  let mended = others.open(fixEscapeSequences ? fixLatexEscapeSequences(text) : text)
  for (const pattern of ADDRESSES_AND_DATES) mended = mended.replace(pattern, (found) => others.take(found))
  for (const step of Object.values(STEPS)) mended = step(mended)
  return others.putBack(mended)
}

/** The value with all texts in it mended, however deep they lie. */
export function normalizeMathProblem(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(normalizeMathProblem)
  if (!isRecord(value)) return normalizeLaTeX(value)
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, normalizeMathProblem(field)]))
}
