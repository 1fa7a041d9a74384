// Reads style text in the pieces in which an engine reads it. What this file takes for a quoted text or an address, the
// engine must take for one too: else a "harmless" text could hold rules that nobody has checked.

const ADDRESS = String.raw`url\(\s*(?:(?:"[^"\\\n\r\f]*"|'[^'\\\n\r\f]*'|[^\s"'()\\]+)\s*)?\)`

/** A comment, a sign behind a backslash, a quoted text, an address, a run of plain signs, or one sign alone. */
const PIECE = new RegExp(
  String.raw`/\*[\s\S]*?(?:\*/|$)|\\[\s\S]|"[^"\\\n\r\f]*(?:\\[\s\S][^"\\\n\r\f]*)*"|'[^'\\\n\r\f]*(?:\\[\s\S][^'\\\n\r\f]*)*'|` +
    String.raw`${ADDRESS}|url\(|(?:(?!url\()[^/\\"'()[\]{};,])+|[\s\S]`,
  'gi',
)

export const piecesOf = (text: string): string[] => text.match(PIECE) ?? []

const isComment = (piece: string) => piece.startsWith('/*')

export function withoutComments(text: string): string {
  const kept: string[] = []
  for (const piece of piecesOf(text)) {
    if (isComment(piece)) continue
    // The signs around a comment don't grow together to the beginning of another one.
    if (kept.at(-1) === '/' && piece.startsWith('*')) kept.push(' ')
    kept.push(piece)
  }
  return kept.join('')
}

const PARTNERS: Readonly<Record<string, string>> = { ')': '(', ']': '[' }
const BROKEN = /^(?:["'\\{}]|url\()$/i

/**
 * The text without what stands in brackets. Nothing when a bracket or a quote has no partner, or an address is broken:
 * such a text would take in what is written behind it.
 */
export function outerText(text: string): string | undefined {
  const open: string[] = []
  let outer = ''
  for (const piece of piecesOf(text)) {
    if (isComment(piece) || BROKEN.test(piece)) return undefined
    const partner = PARTNERS[piece]
    if (partner !== undefined && open.pop() !== partner) return undefined
    if (piece === '(' || piece === '[') open.push(piece)
    else if (open.length === 0 && partner === undefined) outer += piece
  }
  return open.length === 0 ? outer : undefined
}

/** Cuts at a sign that stands in no quotes and no brackets. */
export function splitOutside(text: string, sign: ',' | ';'): string[] {
  const parts: string[] = []
  let part = ''
  let depth = 0
  for (const piece of piecesOf(text)) {
    if (piece === '(' || piece === '[') depth++
    if (piece === ')' || piece === ']') depth--
    if (piece === sign && depth <= 0) {
      parts.push(part)
      part = ''
    } else part += piece
  }
  return [...parts, part]
}

export interface Rule {
  /** What stands before the braces. */
  readonly prelude: string
  readonly body: string
}

/** The rules of a text, without those inside them. What ends without braces is none, and neither is an open one. */
export function rulesOf(text: string): Rule[] {
  const rules: Rule[] = []
  let prelude = ''
  let body = ''
  let depth = 0
  for (const piece of piecesOf(text)) {
    if (piece === '}' && depth === 1) {
      rules.push({ prelude: prelude.trim(), body })
      prelude = body = ''
      depth = 0
    } else if (depth > 0) {
      if (piece === '{') depth++
      if (piece === '}') depth--
      body += piece
    } else if (piece === '{') depth = 1
    else if (piece === ';') prelude = ''
    else prelude += piece
  }
  return rules
}
