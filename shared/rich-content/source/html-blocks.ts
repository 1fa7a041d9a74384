// Which lines open a block of HTML, and how far it reaches, by the rules of CommonMark.
import { indentWidth } from './indents'

const RAW_TAGS = 'script|pre|style|textarea'
const PAGE_STRUCTURE_TAGS =
  'address|article|aside|base|basefont|body|center|dialog|dir|fieldset|footer|form|frame|frameset|head|header|html|' +
  'iframe|legend|link|main|menu|menuitem|nav|noframes|optgroup|option|param|search|title|track'
const BLOCK_TAGS =
  `${PAGE_STRUCTURE_TAGS}|blockquote|caption|col|colgroup|dd|details|div|dl|dt|figcaption|figure|h1|h2|h3|h4|h5|h6|` +
  'hr|li|ol|p|section|summary|table|tbody|td|tfoot|th|thead|tr|ul'

const BLOCK_TAG_NAMES = new Set(`${RAW_TAGS}|${BLOCK_TAGS}`.split('|'))

const RAW_OPENER = new RegExp(String.raw`^<(?:${RAW_TAGS})(?:[\s>]|$)`, 'i')
const RAW_CLOSER = new RegExp(`</(?:${RAW_TAGS})>`, 'i')
const BLOCK_TAG = new RegExp(String.raw`^</?(?:${BLOCK_TAGS})(?:\s|/?>|$)`, 'i')
const PAGE_STRUCTURE_TAG = new RegExp(String.raw`^</?(?:${PAGE_STRUCTURE_TAGS})(?:\s|/?>|$)`, 'i')

const ATTRIBUTE_VALUE = String.raw`(?:[^\s"'=<>${'`'}]+|'[^']*'|"[^"]*")`
const ATTRIBUTE = String.raw`\s+[A-Za-z_:][\w.:-]*(?:\s*=\s*${ATTRIBUTE_VALUE})?`
const COMPLETE_TAG = new RegExp(
  String.raw`^<(?:[A-Za-z][A-Za-z\d-]*(?:${ATTRIBUTE})*\s*/?|/[A-Za-z][A-Za-z\d-]*\s*)>\s*$`,
)

/** Whether this is one tag. It may go on in further lines, but not beyond a blank one. */
export const isWholeTag = (text: string): boolean => COMPLETE_TAG.test(text) && !/\n\s*\n/.test(text)

/** What ends a block that begins so: a line that matches, or only a blank line. */
type Closer = RegExp | 'blank line'

const DECLARATIONS: readonly (readonly [opener: RegExp, closer: RegExp])[] = [
  [RAW_OPENER, RAW_CLOSER],
  [/^<!--/, /-->/],
  [/^<\?/, /\?>/],
  [/^<!\[CDATA\[/, /\]\]>/],
  [/^<![A-Za-z]/, />/],
]

function closerOf(line: string): Closer | undefined {
  if (!line.startsWith('<')) return undefined
  const declaration = DECLARATIONS.find(([opener]) => opener.test(line))
  if (declaration) return declaration[1]
  return BLOCK_TAG.test(line) || COMPLETE_TAG.test(line) ? 'blank line' : undefined
}

export const isHtmlBlockStart = (line: string): boolean => closerOf(line) !== undefined

export const isHtmlBlockTagName = (name: string): boolean => BLOCK_TAG_NAMES.has(name.toLowerCase())

/** Whether the line begins with a tag that gives a page its structure, such as `<main>`. */
export const isPageStructureTag = (line: string): boolean => PAGE_STRUCTURE_TAG.test(line)

/** What the lines so far mean for the next one. */
export interface HtmlState {
  /** What ends the block of HTML that is open. */
  readonly open?: Closer
  /** A paragraph is running, which a single tag doesn't interrupt. */
  readonly paragraph: boolean
}

export const NO_HTML: HtmlState = { paragraph: false }

export function htmlStateAfter(state: HtmlState, line: string): HtmlState {
  const { open, paragraph } = state
  if (open) return open !== 'blank line' && open.test(line) ? { paragraph } : state
  const text = line.trim()
  const closer = indentWidth(line) < 4 ? closerOf(text) : undefined
  const isLoneTag = closer === 'blank line' && !BLOCK_TAG.test(text)
  if (!closer || (isLoneTag && paragraph)) return { paragraph: true }
  if (isPageStructureTag(text)) return NO_HTML
  return closer !== 'blank line' && closer.test(text.slice(2)) ? NO_HTML : { open: closer, paragraph: false }
}
