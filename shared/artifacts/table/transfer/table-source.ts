import { withoutUnseenText } from '@quendal/kit/unseen-text'
import { type TableCells, writeMarkdownTable } from '@quendal/rich-content/artifacts/editors'
import { plainCell } from '../rows/plain-cells'

/** The markdown of the table as it is drawn. Where it can't be written into its text, it is written anew. */
export function tableMarkdown(content: string, table: TableCells): string {
  try {
    const written = writeMarkdownTable(content, table)
    if (written.trim() !== '') return written.trim()
  } catch {
    // The copy must match what the person sees. The text itself isn't changed.
  }
  return writeMarkdownTable('', table)
}

const seenCell = (cell: string) => withoutUnseenText(plainCell(cell))

/** The table with plain texts, for places that draw no markdown. */
export const plainTable = ({ headers, rows }: TableCells) => ({
  headers: headers.map(seenCell),
  rows: rows.map((cells) => headers.map((_, column) => seenCell(cells[column] ?? ''))),
})

const HEADINGS = 'h1, h2, h3, h4, h5, h6'

/** The words of the nearest heading above in the same answer. */
export function headingAbove(place: Element | null | undefined): string | undefined {
  const headings = [...(place?.closest('[data-reply]')?.querySelectorAll(HEADINGS) ?? [])]
  const above = headings.findLast(
    (heading) => place && heading.compareDocumentPosition(place) & Node.DOCUMENT_POSITION_FOLLOWING,
  )
  if (!above) return undefined
  const words = above.cloneNode(true) as Element
  // The heading's link to itself is no word of it.
  for (const chrome of words.querySelectorAll('[data-content-chrome]')) chrome.remove()
  return words.textContent?.trim() || undefined
}
