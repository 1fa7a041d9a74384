import { isScriptAddress } from '@quendal/kit/outbound'
import { isPlainRecord } from '@quendal/kit/unknown-value'

/** No font draws this sign, and no line breaks there. */
const JOINER = '\u2060'

/** What runs, sends, presses or moves something by its name alone. Bold words, pictures and tables stay what they are. */
const ACTS =
  'animate|base|button|embed|form|frame|iframe|input|label|link|meta|object|script|select|set|style|svg|textarea'
/** Also an element that the page has made itself, which has a dash in its name. */
const ACTING_TAG = new RegExp(String.raw`<(?=\/?(?:(?:${ACTS})\b|[a-z]+-))`, 'gi')

/** The `=` of an attribute, unless its value is one of these. */
const attribute = (names: string, unless = '') => new RegExp(String.raw`(?<=[\s"'/:](?:${names})\s*)=${unless}`, 'gi')

/** A script, as in `onerror="…"`. */
const HANDLER = attribute('on[a-z]{3,}')
/**
 * An address can spell "javascript:" in many ways. And one such as "#pay" gives the keyboard to a button of the page: whoever
 * reads on by the space bar would press that.
 */
const ADDRESS = attribute('href', String.raw`(?!\s*["']?(?:https?:|mailto:|tel:|[/?.]|[\w.%-]+(?:["'>/?#]|$)))`)
/** By these, pages and keys find buttons, as in `event.target.closest('[data-archive]')`. */
const NAME = attribute(String.raw`accesskey|class|data-[\w-]+|id|name|slot`)
/** What lies over the whole page takes every press, for the row or the button that it stands in. */
const LOOK = String.raw`(?:background-color|color|font-style|font-weight|text-align|text-decoration)\s*:[\w\s#%.,-]*`
const PLACE = attribute('style', String.raw`(?!\s*(["'])\s*(?:${LOOK};\s*)*(?:${LOOK})?\1)`)

/** Else it only looks like a setting, such as "name = Tea". */
const hasMarkup = (text: string) => /[<"']/.test(text)

function inertText(text: string): string {
  let inert = (isScriptAddress(text) ? JOINER : '') + text.replace(ACTING_TAG, `<${JOINER}`)
  for (const acting of hasMarkup(text) ? [HANDLER, ADDRESS, NAME, PLACE] : [HANDLER]) {
    inert = inert.replace(acting, `${JOINER}=`)
  }
  return inert
}

function textAsWritten(text: string): string {
  const isAddress = text.startsWith(JOINER) && isScriptAddress(text.slice(1))
  return text
    .slice(isAddress ? 1 : 0)
    .replaceAll(`<${JOINER}`, '<')
    .replaceAll(`${JOINER}=`, '=')
}

function withTexts(value: unknown, change: (text: string) => string): unknown {
  if (typeof value === 'string') return change(value)
  if (Array.isArray(value)) return value.map((item) => withTexts(item, change))
  if (!isPlainRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, withTexts(member, change)]))
}

/**
 * What a framed page is told, in texts that look the same and do nothing. Many pages write rows straight into their markup, as in
 * `list.innerHTML = rows.map(({ name }) => '<li>' + name)`: a script that a colleague had put into a name would then do all
 * that the page may do for the person who opens it.
 */
export const inertTexts = (value: unknown): unknown => withTexts(value, inertText)

/** What the page hands back, as it was before `inertTexts`. */
export const textsAsWritten = (value: unknown): unknown => withTexts(value, textAsWritten)
