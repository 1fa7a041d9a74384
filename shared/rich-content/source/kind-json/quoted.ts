import { endOfString } from '../json-text/quoted-parts'

export interface LiteralToken {
  readonly type: 'string' | 'name' | 'mark' | 'other' | 'blank'
  readonly text: string
  /** Set for a string that nothing closes. It reaches the text's end. */
  readonly isOpen?: true
}

const PIECE = /(\s+)|([A-Za-z_$][\w$]*)|([{}[\]:,])|[^\s{}[\]:,"'/A-Za-z_$]+|./sy

/** The parts of a text that is written like an object literal. Comments count as blank, where there are any. */
export function literalTokens(
  text: string,
  { quotes, hasComments = false }: { readonly quotes: string; readonly hasComments?: boolean },
): LiteralToken[] {
  const tokens: LiteralToken[] = []
  for (let at = 0; at < text.length; ) {
    const start = at
    const char = text.charAt(at)
    if (quotes.includes(char)) {
      at = endOfString(text, start)
      if (at === -1) return [...tokens, { type: 'string', text: text.slice(start), isOpen: true }]
      tokens.push({ type: 'string', text: text.slice(start, at) })
    } else if (hasComments && char === '/' && /[/*]/.test(text.charAt(at + 1))) {
      at = commentEnd(text, start)
      tokens.push({ type: 'blank', text: text.slice(start, at) })
    } else {
      PIECE.lastIndex = start
      const [piece = char, blank, name, mark] = PIECE.exec(text) ?? []
      tokens.push({ type: blank ? 'blank' : name ? 'name' : mark ? 'mark' : 'other', text: piece })
      at = start + piece.length
    }
  }
  return tokens
}

/** Where a comment ends that begins at the offset: before its line feed, or behind its closing mark. */
export function commentEnd(text: string, at: number): number {
  const isLine = text[at + 1] === '/'
  const end = text.indexOf(isLine ? '\n' : '*/', at + 2)
  return end === -1 ? text.length : end + (isLine ? 0 : 2)
}
