import { bisect } from '../code-ranges/positions'
import type { Notation } from '../json-text/reader/rules'
import { type AnyFormKey, INVISIBLE, TYPOGRAPHIC_DOUBLE, TYPOGRAPHIC_SINGLE, withoutInvisible } from './key-forms'

/** How the object that a key belongs to is written. `lifted` is JSON that the scanner of source texts finds by itself. */
export type KindJsonFamily = 'lifted' | 'markdown' | 'escaped' | 'python' | 'smart' | 'entity' | 'js'

export interface Writing {
  readonly family: KindJsonFamily
  /** How many times the object was escaped into a string. */
  readonly levels: number
  /** Whether the underscores of the key have backslashes, as markdown wants them. */
  readonly markdown: boolean
}

const MOST_LEVELS = 4

export function writingOf(key: AnyFormKey): Writing {
  const family = familyOf(key)
  const levels = family === 'escaped' ? Math.min(Math.ceil(Math.log2(key.backslashes + 1)), MOST_LEVELS) : 0
  return { family, levels, markdown: key.core.includes(String.raw`\_`) }
}

function familyOf({ quotes, core, backslashes }: AnyFormKey): KindJsonFamily {
  if (quotes === 'single') return 'python'
  if (quotes === 'typographic') return 'smart'
  if (quotes === 'none') return 'js'
  if (quotes === 'entity' || core.includes('&')) return 'entity'
  if (backslashes > 0) return 'escaped'
  return /^(?:__|\\u005[fF]_|\\_\\_)kind$/.test(withoutInvisible(core)) ? 'lifted' : 'markdown'
}

export function notationOf(family: KindJsonFamily): Notation {
  if (family === 'js') return 'js'
  return family === 'python' || family === 'smart' || family === 'entity' ? 'python' : 'json'
}

/** A text after decoding, which still knows where each of its characters came from. */
export interface Decoded {
  readonly text: string
  sourceOf(at: number): number
  /** The first place that came from the offset or behind it. */
  placeOf(source: number): number
}

type Replacement = (match: RegExpExecArray) => string | undefined
type Step = readonly [pattern: RegExp, replacement: Replacement]

const ENTITIES = new Map([
  ['quot', '"'],
  ['apos', "'"],
  ['amp', '&'],
  ['lt', '<'],
  ['gt', '>'],
  ['lowbar', '_'],
  ['underbar', '_'],
])
const HIGHEST_CODE_POINT = 0x10ffff

const ENTITY: Step = [
  /&(?:(quot|apos|amp|lt|gt|lowbar|underbar)|#(\d{1,6})|#x([\da-f]{1,6}));/gi,
  ([, name, decimal, hex]) => {
    if (name !== undefined) return ENTITIES.get(name.toLowerCase())
    const code = decimal === undefined ? Number.parseInt(hex ?? '', 16) : Number(decimal)
    return code > HIGHEST_CODE_POINT ? undefined : String.fromCodePoint(code)
  },
]

const SMART: Step = [
  new RegExp(`[${TYPOGRAPHIC_DOUBLE}${TYPOGRAPHIC_SINGLE}]`, 'g'),
  ([quote]) => (TYPOGRAPHIC_DOUBLE.includes(quote) ? '"' : "'"),
]

const ESCAPED: Readonly<Record<string, string>> = {
  n: '\n',
  t: '\t',
  r: '\r',
  b: '',
  f: '',
  '"': '"',
  '\\': '\\',
  '/': '/',
}
const UNESCAPE: Step = [/\\(.)/gs, ([, char = '']) => (Object.hasOwn(ESCAPED, char) ? ESCAPED[char] : undefined)]

const MARKDOWN: Step = [/\\_/g, () => '_']

/** The text as JSON, or as near to it as its notation is. */
export function decode(text: string, { family, levels, markdown }: Writing): Decoded {
  const steps = [
    ...(family === 'entity' ? [ENTITY] : []),
    ...(family === 'smart' ? [SMART] : []),
    ...new Array<Step>(levels).fill(UNESCAPE),
    ...(markdown ? [MARKDOWN] : []),
  ]
  const same: Decoded = { text, sourceOf: (at) => at, placeOf: (source) => source }
  return steps.reduce(applyStep, same)
}

function applyStep(before: Decoded, [pattern, replacement]: Step): Decoded {
  const pieces: string[] = []
  const sources: number[] = []
  let copied = 0
  const copyTo = (end: number) => {
    pieces.push(before.text.slice(copied, end))
    for (; copied < end; copied++) sources.push(before.sourceOf(copied))
  }
  for (const match of before.text.matchAll(pattern)) {
    const replaced = replacement(match)
    if (replaced === undefined) continue
    copyTo(match.index)
    pieces.push(replaced)
    for (let unit = 0; unit < replaced.length; unit++) sources.push(before.sourceOf(match.index))
    copied = match.index + match[0].length
  }
  copyTo(before.text.length)
  sources.push(before.sourceOf(before.text.length))
  return {
    text: pieces.join(''),
    sourceOf: (at) => sources[at] ?? 0,
    placeOf: (source) => bisect(sources.length, (at) => (sources[at] ?? 0) < source),
  }
}

const QUOTED_KEY = new RegExp(
  `"${INVISIBLE}*(?:(?:_|\\\\u005[fF])${INVISIBLE}*){2}${[...'kind'].join(`${INVISIBLE}*`)}${INVISIBLE}*"`,
  'g',
)

/** The text without what nobody sees inside its `__kind` keys. */
export const cleanKindKeys = (text: string): string => text.replace(QUOTED_KEY, withoutInvisible)
