// An app can name an element by what a row says, as in `className={'tag ' + order.tag}`. A tag "new fixed inset-0 opacity-0" would
// take every press in the window for the button, or the row, that it stands in. And an app can write a row's markup among its own,
// where words laid over a button could let a press through to it. What is a row's there is told by what the app has read.

import { getOrMake } from '@quendal/data/remember'
import { cn } from '@quendal/design-system/cn'

const SIZE = String.raw`(?:\d|full|px|screen|[dls]?v[hw]|[[(])`

/** By so much room, a word lies over the lines beside it. */
const MUCH = String.raw`(?:1[3-9]|[2-9]\d|\d{3})`

/** Apps also keep classes in a table of settings, such as the width of a column. These give no more room than a word may have. */
const SMALL = [
  'bg-|max-[hw]-|rounded-',
  String.raw`(?:border|fill|stroke|text)-(?:\(--|\[(?:var|rgba?|hsla?|oklch)\()`,
  String.raw`(?:(?:min-)?w|basis|grid-cols)-\[(?:(?:auto|\dfr|[1-3]?\d?\dpx|(?:100|\d?\d)%)[_\]])+(?:\s|$)`,
  String.raw`(?:gap|h|leading|text|[mp][trblxyse]?)-\[(?:[1-4]?\dpx|[0-2]?(?:\.\d+)?(?:r?em)?)\]`,
].join('|')

/** Such a class lays its element elsewhere, makes it larger than any word, or lets presses through it. */
const PLACES = [
  String.raw`(?:absolute|fixed|sticky|pointer-events-none)(?![\w-])`,
  `-?(?:inset|top|right|bottom|left|start|end|z|translate|rotate|scale|skew)(?:-[a-z]+)?-${SIZE}`,
  `-m[a-z]?-${SIZE}`,
  `(?:[mp][trblxyse]?|(?:min-)?h|size|border(?:-[a-z])?)-${MUCH}|text-[5-9]xl`,
  String.raw`(?:(?:min-)?w|basis|indent|leading)-\d{3}|(?:m[a-z]+-)?[hw]-(?:screen|[dls]?v[hw])`,
  `(?!${SMALL})[a-z-]+-[[(](?!#)`,
  String.raw`\[[a-z-]+:`,
].join('|')
const PLACING = new RegExp(`(?:^|[\\s:])!?(?:${PLACES})`)
/** Code may write a row's text in small letters. */
const MAY_BE_PLACING = new RegExp(PLACING, 'i')
/** Each such class has one of these. The engine finds them in long mails ten times as fast. */
const SIGN_OF_PLACING = new RegExp(String.raw`absolute|fixed|sticky|pointer-events|-${SIZE}|\[[a-z-]+:`, 'i')

/** By these a word of markup lies over others, or lets presses through. A style can also have its signs written by their numbers. */
const LIES_OVER = new RegExp(
  [
    'pointer-events|text-shadow|drop-shadow|border-image|box-reflect',
    String.raw`[^-]position\s*:\s*(?:absolute|fixed|sticky)`,
    String.raw`class\s*=[^<>=]*\b(?:absolute|fixed|sticky)\b`,
    String.raw`style\s*=\s*(?:"[^"<>]*|'[^'<>]*|[^\s"'<>]*)(?:\\|&#(?!0*3[49]|x2[27]))`,
  ].join('|'),
  'i',
)

const wordsOf = (text: string) => text.trim().split(/\s+/)
const placingIn = (words: readonly string[]) => words.filter((word) => SIGN_OF_PLACING.test(word) && PLACING.test(word))

/** The texts of rows that have such a word, as hardly any has, and what they say by each of these words. */
const noted = new Set<string>()
const saying = new Map<string, string[]>()
/** The tags and rules in them by which markup would lie over the app. */
const lying = new Set<string>()
/** What has become of the classes that code has given since there was another such text. */
const known = new Map<string, string>()
const MOST_KNOWN = 50_000

/** A row's state may be "fixed", a shelf "Z-10" and a list "Top-10". None of them lays an element elsewhere by itself. */
const IS_NAME = new RegExp(
  String.raw`^(?:absolute|fixed|sticky|(?!p.?-${MUCH})(?:[a-z]{1,2}|bottom|end|inset|left|right|start|top)-\d+)$`,
  'i',
)

function noteText(text: string): void {
  const isMarkup = text.includes('<') && LIES_OVER.test(text)
  const isPlacing = SIGN_OF_PLACING.test(text) && MAY_BE_PLACING.test(text) && !IS_NAME.test(text)
  if ((!isMarkup && !isPlacing) || noted.has(text)) return
  // An app reads its rows again and again.
  if (noted.size > MOST_KNOWN) for (const all of [noted, saying, lying]) all.clear()
  noted.add(text)
  known.clear()
  for (const part of isMarkup ? text.split(/[<>]/) : []) if (LIES_OVER.test(part)) lying.add(part)
  const words = wordsOf(text.toLowerCase())
  for (const word of placingIn(words)) getOrMake(saying, word, () => []).push(words.join(' '))
}

/** Notes what an app is told of rows. */
export function noteRowTexts(told: unknown): void {
  if (typeof told === 'string') noteText(told)
  else if (Array.isArray(told)) {
    if (told.length > 1 && typeof told[0] === 'string') noteText(told.join(' '))
    for (const one of told) noteRowTexts(one)
  } else if (typeof told === 'object' && told !== null) {
    for (const name in told) noteRowTexts(Reflect.get(told, name))
  }
}

/** Whether markup that code writes has a part of a row by which that would lie over the app. */
export const hasLyingRow = (html: string) =>
  lying.size > 0 && LIES_OVER.test(html) && lying.values().some((part) => html.includes(part))

function isIn(names: string, text: string): boolean {
  // Of classes that are merged, the last one stays. To merge those of a long text takes long.
  if (!names.includes(text.slice(text.lastIndexOf(' ') + 1))) return false
  const said = cn(text)
  // "Fixed top" has words of its own, and is no part of "fixed top-0".
  return `${names} `.includes(/[-[]/.test(said) ? said : `${said} `)
}

function inPlace(names: string): string {
  const words = wordsOf(names)
  const saidOfThem = new Set(placingIn(words).flatMap((word) => saying.get(word) ?? []))
  if (saidOfThem.size === 0) return names
  const merged = cn(words.join(' ').toLowerCase())
  const ofRows = new Set([...saidOfThem].filter((text) => isIn(merged, text)).flatMap(wordsOf))
  const isLeftOut = (word: string) => ofRows.has(word) && placingIn([word]).length > 0
  return words.some(isLeftOut) ? words.filter((word) => !isLeftOut(word)).join(' ') : names
}

/** The classes without those by which a row's text would lay the element elsewhere. */
export function classesInPlace(names: string): string {
  if (saying.size === 0) return names
  if (known.size > MOST_KNOWN) known.clear()
  return getOrMake(known, names, () => inPlace(names))
}
