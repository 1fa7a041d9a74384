import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnCurrency, plainDay } from '@quendal/data-table/rules/columns/read-column'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { delimitedText, detectLineBreak, scanDelimited, unguardFormula } from '@quendal/kit/delimited-text'
import { readTypedNumber } from '@quendal/records-ui/typed-values'
import { numberToTypeFor } from './typed-cell'

/** The rows and cells of a text that was copied from a spreadsheet, or from a table of ours. */
export function readPastedCells(text: string): readonly (readonly string[])[] {
  const { rows } = scanDelimited(text, { delimiter: '\t', lineBreak: detectLineBreak(text), strayQuotes: 'literal' })
  const cells = rows.map(({ fields }) => fields.map(({ value }) => unguardFormula(value)))
  // Spreadsheets end also the last row with a line break.
  const last = cells.at(-1)
  return cells.length > 1 && last?.length === 1 && last[0] === '' ? cells.slice(0, -1) : cells
}

/** The value by the words that people know it by, where the column has choices. */
export function withChoiceLabels<Row>(column: TableColumn<Row>, value: unknown, row?: Row): unknown {
  const choices = (row && column.editOptionsFor?.(row)) ?? column.editOptions ?? column.filterOptions ?? []
  if (typeof value === 'number' || typeof value === 'boolean' || choices.length === 0) return value
  const labels = new Map(choices.map((choice) => [choice.value, choice.label]))
  const labelOf = (member: unknown) => labels.get(cellText(member)) ?? member
  return Array.isArray(value) ? value.map(labelOf) : labelOf(value)
}

/**
 * How a value is copied: numbers as the person's computer writes them, so that its spreadsheets take them in, dates plain,
 * and choices by the words that people know them by.
 */
export function copiedCellText<Row>(column: TableColumn<Row>, value: unknown, row?: Row): unknown {
  const labelled = withChoiceLabels(column, value, row)
  if (typeof labelled !== 'number') return cellText(column.format?.id === 'date' ? plainDay(labelled) : labelled)
  return numberToTypeFor(labelled, (text) => ({ value: readTypedNumber(text, { unit: columnCurrency(column) }) }))
}

/** Cells as a text that spreadsheets take in. */
export const cellsAsText = (rows: readonly (readonly unknown[])[]): string => delimitedText(rows, { format: 'tsv' })
