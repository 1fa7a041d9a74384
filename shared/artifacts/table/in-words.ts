/*
 * Puts a written table into markdown with its title, if any, in bold above it, or gives undefined
 * without rows or headers.
 */
import { inOneLine, paragraphs, tableInWords } from '@quendal/rich-content/artifacts/markdown-parts'
import type { Fields } from '@quendal/rich-content/written-fields'
import { readWrittenTable } from '../written-table'

export function rowsInWords(value: Fields): string | undefined {
  const { title, headers, rows } = readWrittenTable(value)
  if (!rows || headers.length === 0) return undefined
  return paragraphs([title && `**${inOneLine(title)}**`, tableInWords([headers, ...rows])])
}
