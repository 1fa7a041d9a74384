import { mapTexts } from '@quendal/kit/map-texts'
import { isScriptAddress, PLAIN_ADDRESS } from '@quendal/kit/outbound'
import { JOINERS } from '@quendal/kit/unseen-text'

/**
 * What runs, sends or presses something by its name alone. Bold words, pictures and tables stay what they are, and so do the facts
 * that many mails have in a `script` for other programs. Names with a dash are elements that the page has made itself.
 * "<link>" does nothing alone: in the draft of a mail it stands for one.
 */
const ACTING_TAG = String.raw`<(?:\/?(?:animate|base|button|embed|form|frame|iframe|input|label|link(?!>)|meta|object|select|set|textarea|[a-z]+-[\w-]*)|script(?! type="application\/ld\+json"))(?=[\s/>]|$)`

/** The name of an attribute, unless its value is one of these. In formulas, two signs compare. */
const attribute = (names: string, unless = '') => String.raw`[\s"'/:](?:${names})(?=\s*=(?!=)${unless})`

/** A script, as in `onerror="…"`. These words are none, and formulas and addresses have them. */
const HANDLER = attribute(String.raw`on(?!(?:board|hand|line|site|time)\b)[a-z]{3,}`)
/** The last name may begin with "=", and pages write it beside the first. */
const LAST_HANDLER = String.raw`[\s"'/]on[a-z]{3,}(?=\s*$)`
/**
 * An address can spell "javascript:" in many ways. And one such as "#pay" gives the keyboard to a button of the page: whoever
 * reads on by the space bar would press that.
 */
const ADDRESS = attribute('href', String.raw`(?!\s*["']?(?:${PLAIN_ADDRESS}))`)
/** By these, pages and keys find buttons, as in `event.target.closest('[data-archive]')`. */
const NAME = attribute(String.raw`accesskey|class|data-[\w-]+|id|name|overflow|slot`)
/** What lies over the whole page takes every press, for the row or the button that it stands in. */
const LOOKS =
  'background|border|caret|color|fill|font|letter-spacing|list-style|margin|max-width|orphans|padding|stop|stroke|text|vertical-align|-webkit-text|white-space|widows|width|word-spacing'
/** The engine's own editor adds these to all that somebody pastes. */
const PASTED = String.raw`(?:display:\s*inline|float:\s*none)(?:\s*!important)?`
const LOOK = String.raw`(?:(?:${LOOKS})[\w-]*\s*:(?:[\w\s#%.,()]|-(?=[a-z])|&quot;)*|${PASTED})`
const PLACE = attribute('style', String.raw`(?!\s*(["'])\s*(?:${LOOK};\s*)*(?:${LOOK})?\1)`)
/** A length of more than some pixels; numbers of colours are none. */
const LARGE = String.raw`(?<![\w.#]|rgba?\([\d\s,.]*)(?=[\d.])(?!(?:1?\d(?:\.\d+)?(?:px|pt)|[01]?(?:\.\d+)?r?em|0)(?![\w.%]))`
/** Around a word, such an edge lies over all that stands beside it, and takes the presses there. */
const EDGE = String.raw`(?:border(?!-[\w-]*(?:collapse|color|radius|spacing|style))|padding)[\w-]*(?=\s*:(?:[^;"'<>]{0,99}${LARGE}|[^;"'<>]{99}))`

const ACTING_NAME = new RegExp([ACTING_TAG, HANDLER].join('|'), 'gi')
const ACTING_NAME_IN_MARKUP = new RegExp(
  [ACTING_TAG, HANDLER, LAST_HANDLER, ADDRESS, NAME, PLACE, EDGE].join('|'),
  'gi',
)
/** Else it only looks like a setting, such as "name = Tea". */
const MARKUP = /[<"']/

const INERT_ELEMENT = new RegExp(String.raw`(<\/?(?!orvek-)[a-z]+-[\w-]*)${JOINERS}`, 'gi')

/** Nothing is shown on such a screen, so the style sheets of mails neither move the page's own buttons nor stand there as words. */
const FOR_NO_SCREEN = ` media="${JOINERS}"`

/** Pages write a row's address into `href="…"`, where "&colon;" is a colon. */
const ENCODED_ADDRESS = /^[\0- a-z]*&(?:#|colon|newline|tab)/i

function inertAddress(text: string): string {
  if (isScriptAddress(text)) return text.replace(':', `${JOINERS}:`)
  return ENCODED_ADDRESS.test(text) ? JOINERS + text : text
}

const inertText = (text: string) =>
  inertAddress(text)
    .replace(MARKUP.test(text) ? ACTING_NAME_IN_MARKUP : ACTING_NAME, `$&${JOINERS}`)
    .replace(/<style(?=[\s/>])/gi, `$&${FOR_NO_SCREEN}`)

const textAsWritten = (text: string) => text.replaceAll(FOR_NO_SCREEN, '').replaceAll(JOINERS, '')

/**
 * What a framed page is told, in texts that look the same and do nothing. Many pages write rows straight into their markup, as in
 * `list.innerHTML = rows.map(({ name }) => '<li>' + name)`: a script that a colleague had put into a name would then do all
 * that the page may do for the person who opens it.
 * Where the page makes no elements of its own, "Dear <first-name>" is the draft of a mail, in which it looks for that place.
 */
export const inertTexts = (value: unknown, makesElements = true): unknown =>
  mapTexts(value, makesElements ? inertText : (text) => inertText(text).replaceAll(INERT_ELEMENT, '$1'))

/** What the page hands back, as it was before `inertTexts`. */
export const textsAsWritten = (value: unknown): unknown => mapTexts(value, textAsWritten)
