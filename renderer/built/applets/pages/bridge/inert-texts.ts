import { isScriptAddress } from '@quendal/kit/outbound'
import { isPlainRecord } from '@quendal/kit/unknown-value'

/** No font draws this sign, and no line breaks there. */
const JOINER = '\u2060'

/** What runs, sends or presses something by its name alone. Bold words, pictures and tables stay what they are. */
const ACTS = String.raw`\/?(?:animate|base|button|embed|form|frame|iframe|input|label|object|script|select|set|textarea)\b`
const ACTING_TAG = new RegExp(`<(?=${ACTS})`, 'gi')
/** The name of an attribute with a script in it, as in `onerror="…"`. */
const HANDLER = /(?<=[\s"'/]on[a-z]{3,}\s*)=/gi

const inertText = (text: string) =>
  (isScriptAddress(text) ? JOINER : '') + text.replace(ACTING_TAG, `<${JOINER}`).replace(HANDLER, `${JOINER}=`)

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
