// What the text of a fence is, where its language doesn't say.

import { detectLineBreak, scanDelimited } from '@quendal/kit/delimited-text'

const SNIFFED_LANGUAGES = ['text', 'txt', 'plain']
/** Two lines of prose can have a comma each. */
const LEAST_ROWS = 3

const DISPLAY_MATH = /^(?:\$\$[\s\S]+\$\$|\\\[[\s\S]+\\\]|\\begin\{([a-z]+\*?)\}[\s\S]+\\end\{\1\})$/

const isMath = (text: string): boolean => DISPLAY_MATH.test(text) && !text.slice(2, -2).includes('$$')

/** Rows of one length whose cells don't go on like sentences. */
function isCommaSeparated(text: string): boolean {
  if (!text.includes(',') || text.includes(', ')) return false
  const { rows } = scanDelimited(text, { delimiter: ',', lineBreak: detectLineBreak(text) })
  const width = rows[0]?.fields.length ?? 0
  return rows.length >= LEAST_ROWS && width > 1 && rows.every(({ fields }) => fields.length === width)
}

/** Where the comma is the decimal sign, a semicolon stands between the cells. A title may stand above them. */
export function delimiterOf(text: string): ',' | ';' {
  const [header = ''] = /^.*[,;].*$/m.exec(text) ?? []
  const count = (sign: string) => header.split(sign).length
  return count(';') > count(',') ? ';' : ','
}

/** While code arrives its last line doesn't count: each half row would turn a table back into text for a moment. */
export function sniffCode(code: string, language: string, isArriving = false): 'math' | 'csv' | undefined {
  if (!SNIFFED_LANGUAGES.includes(language)) return undefined
  const text = (isArriving ? code.slice(0, code.lastIndexOf('\n') + 1) : code).trim()
  if (isMath(text)) return 'math'
  return isCommaSeparated(text) ? 'csv' : undefined
}

/** Whether some line was added, taken out or is the head of a piece. */
export const looksLikeDiff = (code: string): boolean => /^(?:[+-]|@@ )/m.test(code)

const BLANK_START = /^(?:[^\S\n]*\n)+/

interface BareCode {
  readonly code: string
  withAround(changed: string): string
  /**
   * The reverse: the text without the blank lines that stood around the code. A text that no longer has them stays as
   * it is.
   */
  inside(text: string): string
}

/** The code without the blank lines around it, which are handed on with what was typed. Indents stay. */
export function withoutBlankLines(code: string): BareCode {
  const before = BLANK_START.exec(code)?.[0] ?? ''
  const rest = code.slice(before.length)
  const lineEnd = rest.slice(rest.trimEnd().length).search(/\r?\n/)
  const after = lineEnd === -1 ? '' : rest.slice(rest.trimEnd().length + lineEnd)
  return {
    code: rest.slice(0, rest.length - after.length),
    withAround: (changed) => before + changed + after,
    inside: (text) =>
      text.length >= before.length + after.length && text.startsWith(before) && text.endsWith(after)
        ? text.slice(before.length, text.length - after.length)
        : text,
  }
}
