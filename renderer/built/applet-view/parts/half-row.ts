import { splitOnPipes } from '@quendal/rich-content/source/pipe-tables'

/**
 * A table's last row may have been cut off in the middle of an amount, and would be drawn, copied and saved as a whole one. So it
 * stands below the table.
 */
export function withHalfRowApart(text: string): string {
  const lines = text.trimEnd().split('\n')
  const [above = '', last = ''] = lines.slice(-2).map((line) => line.trim())
  const isWhole = last.endsWith('|') && splitOnPipes(last).length >= splitOnPipes(above).length
  if (lines.length < 2 || !above.startsWith('|') || !last.startsWith('|') || isWhole) return text
  return `${lines.slice(0, -1).join('\n')}\n\n${last.slice(1).trim()}…`
}
