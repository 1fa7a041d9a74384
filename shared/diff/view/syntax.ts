import type { DiffSegment } from '../engine/types'

export interface SyntaxToken {
  readonly content: string
  readonly light?: string | undefined
  readonly dark?: string | undefined
  /** Bits: 1 italic, 2 bold, 4 underlined. */
  readonly fontStyle?: number | undefined
}

export type SyntaxLines = readonly (readonly SyntaxToken[] | undefined)[]

/** Colours the code of both sides. */
export interface DiffSyntax {
  /** A hook. It gets one side's whole text, and answers the tokens of each line, as far as it knows them. */
  useLines(text: string): SyntaxLines | null | undefined
  mode?: 'light' | 'dark'
}

interface ColouredPiece {
  /** Where it begins in the line. */
  start: number
  text: string
  token: SyntaxToken
  isChanged: boolean
}

/** The line's tokens, cut where a change begins or ends; nothing when they aren't those of this line. */
export function colouredPieces(
  line: string,
  tokens: readonly SyntaxToken[] | undefined,
  segments: readonly DiffSegment[] | undefined,
  side: 'removed' | 'added',
): ColouredPiece[] | undefined {
  if (!tokens || line === '' || tokens.map(({ content }) => content).join('') !== line) return undefined
  const own = segments?.filter(({ type }) => type === 'unchanged' || type === side) ?? []
  const pieces: ColouredPiece[] = []
  let segment = 0
  let offset = 0
  let left = own[0]?.value.length ?? line.length
  for (const token of tokens) {
    for (let start = 0; start < token.content.length; ) {
      while (left === 0) left = own[++segment]?.value.length ?? line.length
      const text = token.content.slice(start, start + left)
      pieces.push({ start: offset, text, token, isChanged: own[segment]?.type === side })
      start += text.length
      offset += text.length
      left -= text.length
    }
  }
  return pieces
}
