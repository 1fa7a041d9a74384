import type { TableBlock } from '../tree/document-tree'
import { plainText } from '../tree/plain-text'

interface TableTexts {
  readonly header: readonly string[]
  readonly rows: readonly (readonly string[])[]
}

export const tableTexts = ({ header, rows }: TableBlock): TableTexts => ({
  header: header.map((cell) => plainText(cell)),
  rows: rows.map((row) => row.map((cell) => plainText(cell))),
})

/** No single word may take more of the table. */
const WIDEST_WORD = 0.35

const sumOf = (numbers: readonly number[]) => numbers.reduce((sum, number) => sum + number, 0)

/** How wide each column of a table becomes, so that all of them fill the width. Paddings are within. */
export function tableColumnWidths(
  { header, rows }: TableTexts,
  width: number,
  measure: (text: string, isHeader: boolean) => number,
  padding = 10,
): number[] {
  const columns = Math.max(1, header.length, ...rows.map((row) => row.length))
  const texts = [header, ...rows]
  const widest = (column: number, of: (text: string) => readonly string[]) =>
    Math.max(0, ...texts.flatMap((row, index) => of(row[column] ?? '').map((text) => measure(text, index === 0))))
  const all = Array.from({ length: columns }, (_, column) => column)
  const least = all.map(
    (column) =>
      Math.min(
        widest(column, (text) => text.split(/\s+/)),
        WIDEST_WORD * width,
      ) + padding,
  )
  const most = all.map((column) => widest(column, (text) => [text]) + padding)
  const [leastSum, mostSum] = [sumOf(least), sumOf(most)]
  if (mostSum <= width) return most.map((one) => one + (width - mostSum) / columns)
  if (leastSum >= width) return least.map((one) => (one * width) / leastSum)
  const share = (width - leastSum) / (mostSum - leastSum)
  return least.map((one, column) => one + ((most[column] ?? one) - one) * share)
}
