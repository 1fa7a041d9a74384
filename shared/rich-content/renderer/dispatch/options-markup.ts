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
/** Fences and spans of code, in which angle brackets are meant. */
const CODE = /(```|~~~)[\s\S]*?(?:\1|$)|(`+)(?!`)[\s\S]*?[^`]\2(?!`)/

/** With the item of a list that may follow. */
const BLANK_LINES = /(\n\s*\n)(- )?/

function itemOf(attributes: string, body: string): string {
  const [, doubled, single] = LABEL.exec(attributes) ?? []
  const label = (doubled ?? single ?? '').trim()
  const words = label && body && label !== body ? `**${label}** ${body}` : label || body
  return `\n- ${words}`
}

/** Leaves out what lies in code. */
function replaceInProse(text: string, pattern: RegExp, replace: (...groups: string[]) => string): string {
  const either = new RegExp(`${CODE.source}|${pattern.source}`, 'gi')
  return text.replace(either, (found, fence, ticks, ...groups) => (fence || ticks ? found : replace(...groups)))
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
