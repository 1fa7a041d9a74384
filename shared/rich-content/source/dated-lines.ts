import { fenceLineRoles } from './code-ranges'
import { indentWidth } from './indents'
import { createLineContext } from './line-context'

/** The months of languages that write "24. Dezember". */
const MONTHS =
  'jänner|januar|feber|februar|märz|marts|mars|april|ma[ij]|juni|juli|august|september|oktober|november|de[zcs]ember'
const CODE_INDENT = 4
const DATED_LINE = new RegExp(
  [
    String.raw`^([ \t>]*(?:(?:[-*+]|\d{1,3}[.)])[ \t]+)?)`,
    String.raw`((?:1[89]|20)\d\d(?=\.[ \t]+\S)|\d{1,2}(?=\.[ \t]+(?:\d{1,2}\.|(?:${MONTHS})(?!\p{L}))))`,
  ].join(''),
  'imu',
)

/**
 * Koreans write "2027. 1. 5." or "1. 5.", Hungarians "2027. január 5.", and Czechs "5. 1. 2027". Where days begin lines, a parser
 * takes them for items of a list and counts from the first one on, so that the second would lie in 2028. A backslash makes words
 * of them.
 */
export function withoutDatedItems(text: string): string {
  if (!DATED_LINE.test(text)) return text
  const roles = fenceLineRoles(text)
  const lines = text.split('\n')
  const context = createLineContext()
  const isCodeOrHtml = (line: string, index: number) => {
    const indent = indentWidth(line)
    const isIndentedCode = indent - context.containerAbove(lines, index - 1, indent) >= CODE_INDENT
    return roles[index] !== 'prose' || isIndentedCode || context.htmlStateAt(lines, index).open
  }
  return lines
    .map((line, index) =>
      DATED_LINE.test(line) && !isCodeOrHtml(line, index) ? line.replace(DATED_LINE, '$1$2\\') : line,
    )
    .join('\n')
}

/** The text as it was before that, for steps that take away marks of lists and draw no markdown. */
export const withDatedItems = (text: string): string => text.replace(/(?<=\d)\\(?=\.)/g, '')
