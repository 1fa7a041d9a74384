import { findCodeRanges, inlineCodeText, mapCodeRanges, splitFencedCode } from './code-ranges'

interface SoleFence {
  readonly lang: string
  readonly body: string
  readonly closed: boolean
}

/** The parts of a text that is one fence and nothing else. */
export function parseSoleFence(
  text: string,
  { allowUnclosed = false }: { readonly allowUnclosed?: boolean } = {},
): SoleFence | null {
  const trimmed = text.trim()
  if (!/^[`~]/.test(trimmed)) return null
  const [range] = findCodeRanges(trimmed)
  if (range?.kind !== 'fence' || range.start !== 0 || range.end !== trimmed.length) return null
  const code = splitFencedCode(trimmed)
  return code && (code.closed || allowUnclosed)
    ? { lang: code.opener.lang, body: code.body, closed: code.closed }
    : null
}

/** The text with the inside of each inline code span in the span's place. Fences stay. */
export const unwrapInlineCodeSpans = (text: string): string =>
  text.includes('`') ? mapCodeRanges(text, ({ kind }, raw) => (kind === 'span' ? inlineCodeText(raw) : raw)) : text
