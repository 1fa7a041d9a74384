import { findCodeRanges } from '@quendal/rich-content/code-ranges'

const ATTRIBUTES = `(?:[^"'<>]|"[^"]*"|'[^']*')*`
const OPTION = new RegExp(
  String.raw`<option(?=[\s/>])(${ATTRIBUTES}?)(?:/>|>([\s\S]*?)(?:</option\s*>|(?=<option[\s/>])|$))`,
  'i',
)
const LABEL = /(?:^|\s)label\s*=\s*(?:"([^"]*)"|'([^']*)')/i
/** The text may have been cut off within it. */
const OPEN_TAG_AT_END = /<\/?(?:[a-z_][\w:.-]*(?:\s[^<>]*)?)?$/i
/** A name with `://` behind it is an address in angle brackets. */
const TAG = /<\/?[a-z_][\w:.-]*(?<!:)(?:\s[^<>]*)?\/?>/i
/** With the item of a list that may follow. */
const BLANK_LINES = /(\n\s*\n)(- )?/

function itemOf(attributes: string, body: string): string {
  const [, doubled, single] = LABEL.exec(attributes) ?? []
  const label = (doubled ?? single ?? '').trim()
  const words = label && body && label !== body ? `**${label}** ${body}` : label || body
  return `\n- ${words}`
}

/** In code angle brackets are meant, so nothing is replaced that begins there. */
function replaceInProse(text: string, pattern: RegExp, replace: (...groups: string[]) => string): string {
  const code = findCodeRanges(text)
  const parts: string[] = []
  let copied = 0
  let range = 0
  const search = new RegExp(pattern, 'gi')
  for (let found = search.exec(text); found; found = search.exec(text)) {
    while ((code[range]?.end ?? text.length) <= found.index) range++
    const around = code[range]
    if (around && around.start <= found.index) {
      search.lastIndex = around.end
      continue
    }
    parts.push(text.slice(copied, found.index), replace(...found.slice(1)))
    copied = search.lastIndex
  }
  return parts.join('') + text.slice(copied)
}

/** Turns the choices that an agent offers into a list, and takes out the other tags that it has put around words. */
export function markdownFromOptions(text: string): string {
  const whole = replaceInProse(text, OPEN_TAG_AT_END, () => '')
  const listed = replaceInProse(whole, OPTION, (attributes, body = '') => itemOf(attributes, body.trim()))
  const untagged = replaceInProse(listed, TAG, () => '')
  return replaceInProse(untagged, BLANK_LINES, (lines, item) =>
    item ? `\n${item}` : lines.replace(/\n{3,}/g, '\n\n'),
  ).trim()
}
