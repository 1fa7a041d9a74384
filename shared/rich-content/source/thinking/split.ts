import { findCodeRanges, openInlineCodeStart } from '../code-ranges'
import { type Cleaned, type FindCode, withoutThinking } from './cleaned'
import { codeAt, type Stretch } from './tags'

export interface SplitThinking {
  /** What a person reads. */
  readonly visible: string
  /** The model is thinking at the end of the text. */
  readonly isThinking: boolean
}

const ANY_TAG = /<\/?(?:think|reasoning)/i

/** The code of a text that is still arriving: inline code that has begun counts up to the end. */
export function findArrivingCode(text: string): readonly Stretch[] {
  const code = findCodeRanges(text)
  const start = openInlineCodeStart(text)
  if (start === -1 || codeAt(code, start)) return code
  return [...code.filter((range) => range.end <= start), { start, end: text.length }]
}

export const cleanedOf = (text: string, findCode: FindCode): Cleaned =>
  ANY_TAG.test(text)
    ? withoutThinking(text, findCode)
    : { text, unclosedAt: null, strayClosers: [], endsInBlock: false }

const NAME_BEGUN = /^<(?:t(?:h(?:i(?:n(?:k(?:i(?:ng?)?)?)?)?)?)?|r(?:e(?:a(?:s(?:o(?:n(?:i(?:ng?)?)?)?)?)?)?)?)?$/i
const LONGEST_BEGUN_NAME = '<reasoning'.length
const ATTRIBUTES_BEGUN = /<(?:thinking|think|reasoning)\s/gi

export function endsInBegunName(text: string): boolean {
  const end = text.slice(-LONGEST_BEGUN_NAME)
  return end.includes('<') && NAME_BEGUN.test(end.slice(end.lastIndexOf('<')))
}

/** Where the text ends in the beginning of an opening tag; its length when it does not. */
export function begunTagStart(text: string, findCode: FindCode): number {
  const candidates: number[] = []
  const lastBracket = text.lastIndexOf('>')
  if (text.includes('<', lastBracket + 1)) {
    const rest = text.slice(lastBracket + 1)
    for (const { index } of rest.matchAll(ATTRIBUTES_BEGUN)) candidates.push(lastBracket + 1 + index)
    if (endsInBegunName(text)) candidates.push(text.lastIndexOf('<'))
  }
  if (candidates.length === 0) return text.length
  const code = findCode(text)
  return candidates.find((start) => !codeAt(code, start)) ?? text.length
}

/** At most one blank line in a row, except in code. */
export function collapseBlankLines(text: string, findCode: FindCode): string {
  if (!text.includes('\n\n\n')) return text
  const code = findCode(text)
  return text.replace(/\n{3,}/g, (feeds, at: number) => (codeAt(code, at) ? feeds : '\n\n'))
}

/** What can be read of an answer that is still streaming. */
export function splitThinking(text: string): SplitThinking {
  const { text: cleaned, unclosedAt } = cleanedOf(text, findArrivingCode)
  const end = unclosedAt ?? begunTagStart(cleaned, findArrivingCode)
  const visible = collapseBlankLines(cleaned.slice(0, end), findArrivingCode)
  return { visible: visible.trimStart(), isThinking: unclosedAt !== null }
}

/** What can be read of a finished answer. A block without an end stays unless it is to be cut. */
export function stripThinking(text: string, { cutUnclosed = false }: { readonly cutUnclosed?: boolean } = {}): string {
  const { text: cleaned, unclosedAt } = cleanedOf(text, findCodeRanges)
  const kept = cutUnclosed && unclosedAt !== null ? cleaned.slice(0, unclosedAt) : cleaned
  return collapseBlankLines(kept, findCodeRanges).trim()
}

/** The closing tags, as they are written, that no opening tag came before. */
export function strayReasoningClosers(text: string): readonly string[] {
  return cleanedOf(text, findCodeRanges).strayClosers
}
