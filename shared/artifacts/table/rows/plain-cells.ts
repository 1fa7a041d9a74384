import { foldAccents } from '@quendal/kit/fold-accents'
import { isPlainTitleText } from '@quendal/rich-content/blocks/header/plain-title'
import { unescapeTablePipes } from '@quendal/rich-content/pipe-tables'
import { markdownToPlainText } from '@quendal/rich-content/plain-text'

type Row = readonly string[]

export function plainCell(cell: string): string {
  const text = cell.replaceAll(/<br\s*\/?>/gi, ' ')
  return isPlainTitleText(text) ? text : markdownToPlainText(unescapeTablePipes(text), { cell: true })
}

/** A cell's texts for searching, filtering and sorting. */
export interface PlainCell {
  readonly text: string
  readonly searched: string
}

/** Kept with each row, since it is asked for again at every letter of a search. */
const known = new WeakMap<Row, readonly PlainCell[]>()

export function plainCellsOf(row: Row): readonly PlainCell[] {
  const cells =
    known.get(row) ??
    row.map((cell) => {
      const text = plainCell(cell)
      return { text, searched: foldAccents(text) }
    })
  known.set(row, cells)
  return cells
}
