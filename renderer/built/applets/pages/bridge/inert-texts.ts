import { mapTexts } from '@quendal/kit/map-texts'
import { parseJson } from '@quendal/kit/parse-json'
import { JOINERS } from '@quendal/kit/unseen-text'

/**
 * What sends or presses something by its name alone, or hides what stands behind it. Bold words, pictures and tables stay what they
 * are, and so do the facts that many mails have in a `script` for other programs. "<link>" does nothing alone: in the draft of a
 * mail it stands for one. No script of a row runs in any case: `keepToOwnScripts` sees to that.
 */
const actingTag = (ownElements: string) =>
  String.raw`<(?:\/?(?:animate|base|button|dialog|embed|form|frame|iframe|input|label|link(?!>)|meta|noscript|object|opt(?:group|ion)|select|set|textarea|${ownElements})|script(?! type="application\/ld\+json"))(?=[\s/>]|$)`

/** In formulas, two signs compare. In markup, the second one begins a value, which says something only behind one of these. */
const COMPARED = String.raw`=(?:(?!&#)[^\s>;]){0,99}(?:[\s>]|$)`
/** Another text may stand ahead, such as a first name that ends a quote. */
const AHEAD = String.raw`(?:^|[\s"'/:])`
/** The name of an attribute, unless its value is one of these. */
const attribute = (names: string, unless = '') => String.raw`${AHEAD}(?:${names})(?=\s*=(?!${COMPARED})${unless})`

/** What a press does, as in `onclick="…"`. These words are none, and formulas and addresses have them. */
const HANDLER = attribute(String.raw`on(?!(?:board|hand|line|site|time)\b)[a-z]{3,}`)
/**
 * How an address begins that can be seen to run no script and to lead to no place of the page, such as "{{link}}" in the draft of a
 * mail. All others may, since markup has many ways to write a letter.
 */
const PLAIN_ADDRESS = String.raw`#\/|[^\0- "'#&<>dj]|[\w.%-]+["'>/?#]`
/** One such as "#pay" gives the keyboard to a button of the page: whoever reads on by the space bar would press that. */
const ADDRESS = attribute('href', String.raw`(?!\s*["']?(?:${PLAIN_ADDRESS}))`)
/** By these, markup asks other sites for something, most of them without a press. */
const ASKING_ATTRIBUTES = 'background|cursor|href|mask|poster|src|srcset'
/** One that the text leaves open would go on with what the page shows behind it, and tell all of that to the site that it names. */
const OPEN_ADDRESS = attribute(ASKING_ATTRIBUTES, String.raw`\s*(?:"[^"]*|'[^']*)$`)
/**
 * Some libraries run what stands behind such names, as in `x-init="…"`, `@click="…"` or `:title="…"`. They go by how a name begins,
 * and markup lets it go on with nearly any sign. Those of addresses are left out, such as "/@ada?tab=1".
 */
const directive = (value: string) => String.raw`${AHEAD}(?=(?:x-|v-|hx-|@|:)[a-z][^\t\n\f\r />=?&#%]{0,99}\s*=${value})`
const DIRECTIVE = directive('(?!=)')
/** In a text without quotes, all others are settings, such as "x-axis = Month". */
const DIRECTIVE_IN_WORDS = directive(String.raw`[^\s>]*[(\x60]`)
const LANGUAGE =
  'bash|c|cpp|cs|csharp|css|diff|go|html|java|javascript|js|json|jsx|kotlin|md|php|plain|plaintext|py|python|ruby|rust|sh|sql|swift|ts|tsx|typescript|xml|yaml'
const EDITOR_CLASS = String.raw`(?:language-(?:${LANGUAGE})|ql-(?:align|code-block|direction|font|indent|size)[\w-]*)`
/**
 * By these, editors such as Quill and TipTap read what a note is. Without them, whoever changed a word there would save numbers for
 * bullets, and no code. They say nothing of any row or button.
 */
export const EDITOR_NAMES = [
  ['class', String.raw`${EDITOR_CLASS}(?:\s${EDITOR_CLASS})*`],
  ['data-list', 'bullet|ordered|(?:un)?checked'],
  ['data-type', 'task(?:item|list)'],
  ['data-checked', 'true|false'],
]
  .map(([name, values]) => String.raw`${name}=\\?["'](?:${values})\\?["']`)
  .join('|')
/** By these, pages and keys find buttons, as in `event.target.closest('[data-archive]')`. */
const NAME = attribute(String.raw`(?!${EDITOR_NAMES})(?:accesskey|class|data-[\w-]+|id|name|overflow|slot)`)
/** Some need no value, as in `[data-archive]`. To look back from each word of a long text would take seconds. */
const NAME_ALONE = String.raw`(?=data-)(?<=<[a-z][^<>]{0,999}[\s"'/])data-[\w-]+(?=[\s/>])`
/** What lies over the whole page takes every press, for the row or the button that it stands in. */
const LOOKS =
  'background|border|caret|color|fill|font|letter-spacing|list-style|margin|max-width|orphans|padding|stop|stroke|text|vertical-align|-webkit-text|white-space|widows|width|word-spacing'
/** The engine's own editor adds these to all that somebody pastes. */
const PASTED = String.raw`(?:display:\s*inline|float:\s*none)(?:\s*!important)?`
const LOOK = String.raw`(?:(?:${LOOKS})[\w-]*\s*:(?:[\w\s#%.,()]|-(?=[a-z])|&quot;)*|${PASTED})`
const PLACE = attribute('style', String.raw`(?![\t\n\f\r ]*(["'])\s*(?:${LOOK};\s*)*(?:${LOOK})?\1)`)
/** All others are settings there, too, such as "style = modern". */
const PLACE_IN_WORDS = String.raw`(?:^|\s)style(?=\s*=[^\s>]*:)`
/**
 * Behind the colour that pages write into `style="background: …"`. In there, letters can also be written behind a backslash or around
 * a comment.
 */
const SET_PLACE = String.raw`;(?=\s*position\s*:\s*(?:absolute|fixed|relative|sticky|-webkit|var|\/\*|\w*\\)|\s*(?:\/\*|[\w-]*\\)[^;:"']*:)`
/** A length of more than some pixels; numbers of colours are none. */
const LARGE = String.raw`(?<![\w.#]|rgba?\([\d\s,.]*)(?=[\d.])(?!(?:1?\d(?:\.\d+)?(?:px|pt)|[01]?(?:\.\d+)?r?em|0)(?![\w.%]))`
/** Around a word, such an edge lies over all that stands beside it, and takes the presses there. */
const EDGE = String.raw`(?:border(?!-[\w-]*(?:collapse|color|radius|spacing|style))|padding)[\w-]*(?=\s*:(?:[^;"'<>]{0,99}${LARGE}|[^;"'<>]{99}))`
/** Sizes of letters as mails have them. */
const LETTERS = String.raw`\s*(?:(?:[a-z-]+|\d00)\s+)*(?:\d?\d(?:\.\d+)?(?:px|pt)|[0-3]?(?:\.\d+)?r?em|1?\d\d%|[a-z-]+)(?![\w.%(])`
/** The same for what makes a coloured dot or word lie over the rows around it. Its class is the page's own, and so is a press there. */
const SET_SIZE = String.raw`;(?=\s*(?:${[
  String.raw`(?:(?:-webkit-)?transform|offset[\w-]*|rotate|scale|translate|zoom)\s*:`,
  String.raw`margin[\w-]*\s*:[^;"'<>]*-\s*[\d.(]`,
  String.raw`(?:(?:min-)?(?:height|width)|(?:block|inline)-size|flex[\w-]*)\s*:[^;"'<>]*(?:\d(?:\d{3}|v|e\d)|\()`,
  String.raw`font(?:-size)?\s*:(?!${LETTERS})`,
  EDGE,
].join('|')}))`

/** The engine looks for each of these many times faster than for all at once. */
const patterns = (sources: readonly string[]) => sources.map((source) => new RegExp(source, 'gi'))
const actingNames = (ownElements: string) => ({
  inWords: patterns([actingTag(ownElements), HANDLER, DIRECTIVE_IN_WORDS, PLACE_IN_WORDS, SET_PLACE, SET_SIZE]),
  inMarkup: patterns([
    actingTag(ownElements),
    HANDLER,
    DIRECTIVE,
    ADDRESS,
    OPEN_ADDRESS,
    NAME,
    NAME_ALONE,
    PLACE,
    SET_PLACE,
    SET_SIZE,
    EDGE,
  ]),
})
type ActingNames = ReturnType<typeof actingNames>

/** Names with a dash are elements that the page has made itself. */
const WITH_OWN_ELEMENTS = actingNames(String.raw`[a-z]+-[\w-]*`)
const WITH_OURS_ALONE = actingNames(String.raw`orvek-[\w-]*`)
/** Else it only looks like a setting, such as "name = Tea". */
const MARKUP = /[<"']/

/**
 * Nothing is shown on such a screen, so the style sheets of mails neither move the page's own buttons nor stand there as words. Such
 * quotes end no text of JSON.
 */
const FOR_NO_SCREEN = ` media='${JOINERS}'`
const STYLE_SHEET = /<style(?=[\s/>])/gi

/** What is to stand where in a text, so that nothing of it acts. */
type Additions = readonly (readonly [place: number, added: string])[]

function additionsTo(text: string, names: ActingNames, forStyles: string): Additions {
  const additions: [number, string][] = []
  function addBehind(pattern: RegExp, added: string): void {
    for (const { 0: found, index } of text.matchAll(pattern)) additions.push([index + found.length, added])
  }
  for (const pattern of MARKUP.test(text) ? names.inMarkup : names.inWords) addBehind(pattern, JOINERS)
  if (text.includes('<')) addBehind(STYLE_SHEET, forStyles)
  return additions
}

/** A sign as JSON or markup writes it. */
const CODE = /\\(?:u[\da-f]{4}|["'/\\fnrt])|&(?:#x[\da-f]+|#\d+|apos|colon|equals|gt|lt|newline|quot|sol|tab);?/gi
/** Quotes and the like between words, of which mails are full. To read a long one twice takes noticeably longer. */
const CODED_QUOTE = /(?<!=\s*)&(?:#39|#x27|apos|quot|gt|lt(?!;?[a-z/!]));?(?![\w-]*\s*=)/gi
const SIGNS: Readonly<Record<string, string>> = {
  ...{ f: '\f', n: '\n', r: '\r', t: '\t', newline: '\n', tab: '\t' },
  ...{ apos: "'", colon: ':', equals: '=', gt: '>', lt: '<', quot: '"', sol: '/' },
}

function signOf(code: string): string {
  const [, hex, decimal, name = ''] = /^(?:\\u|&#x)([\da-f]+)|^&#(\d+)|^[\\&]([^;]+)/i.exec(code) ?? []
  if (hex !== undefined || decimal !== undefined) return String.fromCharCode(Number(decimal ?? `0x${hex}`))
  return SIGNS[name.toLowerCase()] ?? name
}

function additionsToCoded(text: string, names: ActingNames): Additions {
  const codes: { readonly end: number; readonly longer: number }[] = []
  let plain = ''
  let end = 0
  for (const { 0: code, index } of text.matchAll(CODE)) {
    plain += text.slice(end, index) + signOf(code)
    end = index + code.length
    codes.push({ end: plain.length, longer: end - plain.length })
  }
  const inText = (place: number) => place + (codes.findLast((code) => code.end <= place)?.longer ?? 0)
  return additionsTo(plain + text.slice(end), names, JOINERS).map(([place, added]) => [inText(place), added])
}

const isList = (text: string) => /^\s*[[{"]/.test(text) && parseJson(text) !== undefined
const TEXT_IN_LIST = /"((?:[^"\\]|\\.)*)"/g

/** The same for what the page decodes, as where it keeps a list as JSON, or shows the words of a note without its looks. */
function additionsWithin(text: string, names: ActingNames): Additions {
  if (isList(text)) {
    return Array.from(text.matchAll(TEXT_IN_LIST)).flatMap(({ 1: within = '', index }) =>
      additionsToCoded(within, names).map(([place, added]) => [index + 1 + place, added] as const),
    )
  }
  const isCoded = /[\\&]/.test(text) && text.replace(CODED_QUOTE, '').search(CODE) >= 0
  return isCoded ? additionsToCoded(text, names) : []
}

function inertText(text: string, names: ActingNames): string {
  const additions = [...additionsWithin(text, names), ...additionsTo(text, names, FOR_NO_SCREEN)]
  if (additions.length === 0) return text
  let inert = ''
  let end = 0
  // Of two for one place, the last one stays.
  for (const [place, added] of [...new Map(additions)].toSorted(([one], [other]) => one - other)) {
    inert += text.slice(end, place) + added
    end = place
  }
  return inert + text.slice(end)
}

/** By then, more of them may stand in it. */
const ADDED_FOR_NO_SCREEN = new RegExp(" _*media_*=_*'_+'".replaceAll('_', `(?:${JOINERS})`), 'g')
const textAsWritten = (text: string) => text.replaceAll(ADDED_FOR_NO_SCREEN, '').replaceAll(JOINERS, '')

/**
 * What a framed page is told, in texts that look the same and do nothing. Many pages write rows straight into their markup, as in
 * `list.innerHTML = rows.map(({ name }) => '<li>' + name)`: a button that a colleague had put into a name would then take the
 * presses that are meant for those of the page.
 * Where the page makes no elements of its own, "Dear <first-name>" is the draft of a mail, in which it looks for that place.
 */
export function inertTexts(value: unknown, makesElements = true): unknown {
  const inert = (text: string) => inertText(text, makesElements ? WITH_OWN_ELEMENTS : WITH_OURS_ALONE)
  // Those of a document in a row are texts like all others. Columns have plain names, of which a long list has many.
  return mapTexts(value, inert, (name) => (/^\w*$/.test(name) ? name : inert(name)))
}

/** What the page hands back, as it was before `inertTexts`. */
export const textsAsWritten = (value: unknown): unknown => mapTexts(value, textAsWritten, textAsWritten)
