const ATTRIBUTES = `(?:[^"'<>]|"[^"]*"|'[^']*')*`
const OPTION = new RegExp(
  String.raw`<option(?=[\s/>])(${ATTRIBUTES}?)(?:/>|>([\s\S]*?)(?:</option\s*>|(?=<option[\s/>])|$))`,
  'gi',
)
const LABEL = /(?:^|\s)label\s*=\s*(?:"([^"]*)"|'([^']*)')/i
/** The text may have been cut off within it. */
const OPEN_TAG_AT_END = /<\/?(?:[a-z_][\w:.-]*(?:\s[^<>]*)?)?$/i
/** A name with `://` behind it is an address in angle brackets. */
const TAG = /<\/?[a-z_][\w:.-]*(?<!:)(?:\s[^<>]*)?\/?>/gi
/** Fences and spans of code, in which angle brackets are meant. */
const CODE = /(```|~~~)[\s\S]*?(?:\1|$)|(`+)(?!`)[\s\S]*?[^`]\2(?!`)/g

function itemOf(attributes: string, body: string): string {
  const [, doubled, single] = LABEL.exec(attributes) ?? []
  const label = (doubled ?? single ?? '').trim()
  const words = label && body && label !== body ? `**${label}** ${body}` : label || body
  return `\n- ${words}`
}

/** Applies the change to what is no code. */
function outsideCode(text: string, change: (prose: string) => string): string {
  let result = ''
  let end = 0
  for (const { index, 0: code } of text.matchAll(CODE)) {
    result += change(text.slice(end, index)) + code
    end = index + code.length
  }
  return result + change(text.slice(end))
}

/** Turns the choices that an agent offers into a list, and takes out the other tags that it has put around words. */
export function markdownFromOptions(text: string): string {
  const whole = text.replace(OPEN_TAG_AT_END, '')
  const listed = whole.replace(OPTION, (_, attributes: string, body = '') => itemOf(attributes, String(body).trim()))
  return outsideCode(listed, (prose) => prose.replace(TAG, ''))
    .replace(/\n\s*\n(?=- )/g, '\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim()
}
