import { isScriptAddress } from '@quendal/kit/outbound'
import { isPlainRecord } from '@quendal/kit/unknown-value'

/** No font draws these, no line breaks there, and nobody writes two of them. Behind a name they make another one of it. */
export const JOINERS = '\u2060\u2060'

/**
 * What runs, sends or presses something by its name alone. Bold words, pictures and tables stay what they are, and so do the facts
 * that many mails have in a `script` for other programs.
 */
const ACTING_TAG = String.raw`<(?:\/?(?:animate|base|button|embed|form|frame|iframe|input|label|object|select|set|textarea)|script(?! type="application\/ld\+json"))(?=[\s/>]|$)`
/** The name of an attribute with a script in it, as in `onerror="…"`. In formulas, two signs compare. */
const HANDLER = String.raw`[\s"'/]on[a-z]{3,}(?=\s*=(?!=))`
const ACTING_NAME = new RegExp(`${ACTING_TAG}|${HANDLER}`, 'gi')

const inertText = (text: string) =>
  (isScriptAddress(text) ? text.replace(':', `${JOINERS}:`) : text).replace(ACTING_NAME, `$&${JOINERS}`)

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
export const textsAsWritten = (value: unknown): unknown => withTexts(value, (text) => text.replaceAll(JOINERS, ''))
