import { unwrapInlineCodeSpans } from '@quendal/rich-content/fenced-texts'

/** An address may hold brackets in pairs. */
const TARGET = String.raw`\([^()]*(?:\([^()]*\)[^()]*)*\)`
/** Marks that stand beside a blank are signs of their own, as in "2 * 3 * 4". */
const ITALIC = [/(?<![\p{L}\d_*])\*(?=[^\s*])([^*\n]*)(?<=\S)\*(?![\p{L}\d_*])/gu, '$1'] as const
const MARKS: readonly (readonly [pattern: RegExp, text: string])[] = [
  [/[\u200B\uFEFF]/g, ''],
  [/\u00A0/g, ' '],
  [/<br {0,9}\/?>/gi, '\n'],
  [new RegExp(String.raw`!\[([^[\]]*)\]${TARGET}`, 'g'), '$1'],
  [new RegExp(String.raw`\[([^[\]]*)\]${TARGET}`, 'g'), '$1'],
  // Also before the bold text that it may stand in.
  ITALIC,
  [/\*\*(?=[^\s*])([^*]+)\*\*/g, '$1'],
  [/__(?=[^\s_])([^_]+)__/g, '$1'],
  ITALIC,
  [/(?<![\p{L}\d_])_(?=[^\s_])([^_\n]*)(?<=\S)_(?![\p{L}\d_])/gu, '$1'],
  [/~~([^~]+)~~/g, '$1'],
  [/\\\|/g, '|'],
]

const MAY_HOLD_MARKS = /[*_~[\\<`\u00A0\u200B\uFEFF]/

/** The text without its markdown. */
export function plainCellText(text: string): string {
  // Most cells are bare words, and there may be hundreds of thousands of them.
  if (!MAY_HOLD_MARKS.test(text)) return text.trim()
  return MARKS.reduce((rest, [pattern, plain]) => rest.replace(pattern, plain), unwrapInlineCodeSpans(text)).trim()
}
