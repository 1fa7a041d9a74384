// Pieces of markdown, for artifacts that stand in words.
import { writeMarkdownTable } from '@quendal/rich-content/artifacts/editors/markdown-table'

export const inOneLine = (text: string): string => text.trim().replace(/\s*\n\s*/g, ' ')

export const listOf = (texts: readonly string[]): string => texts.map((text) => `- ${inOneLine(text)}`).join('\n')

/** Empty without a text. */
export const heading = (level: number, text: string): string => text && `${'#'.repeat(level)} ${inOneLine(text)}`

/** Those that say something, one below the other. */
export const paragraphs = (parts: readonly string[]): string => parts.filter((part) => part.trim() !== '').join('\n\n')

/** The rows as a table, the heads first; empty without any. */
export function tableInWords(table: readonly (readonly string[])[]): string {
  const [headers, ...rows] = table.filter(({ length }) => length > 0).map((cells) => cells.map(inOneLine))
  return headers ? writeMarkdownTable('', { headers, rows }) : ''
}
