import type { RecordValues } from '@quendal/data/types'
import { ownValue } from '@quendal/kit/own-value'
import {
  fittingCell,
  LONGEST_SHEET_NAME,
  type SheetCell,
  type WorkbookSheet,
  withoutForbiddenSigns,
  writeWorkbookBytes,
} from '@quendal/workbook'

export interface RecordSet {
  /** Field keys, in order. */
  readonly columns: readonly string[]
  readonly rows: readonly RecordValues[]
  /** By field key, why that column's cells are empty. */
  readonly withheld?: Readonly<Record<string, unknown>> | null
  /** `next` is the position, from 0, of the first row that is not in this set. */
  readonly page?: { readonly returned: number; readonly next: number | null } | null
}

function textOfValue(value: unknown): string {
  if (value instanceof Date) return value.toJSON() ?? ''
  if (Array.isArray(value) && value.every((item) => typeof item !== 'object')) return value.join(', ')
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

/** Records become text, because the workbook would write a stored `{f: …}` as a formula. */
function cellOf(value: unknown): SheetCell {
  if (value === null || value === undefined) return null
  if (typeof value === 'number' || typeof value === 'boolean') return value
  return fittingCell(textOfValue(value)).cell
}

export function recordSheets(
  { columns, rows, withheld, page }: RecordSet,
  labels: Readonly<Record<string, string>> = {},
  name = 'Records',
): WorkbookSheet[] {
  const labelOf = (key: string) => ownValue(labels, key) || key
  const sheets: WorkbookSheet[] = [
    {
      name: withoutForbiddenSigns(name).trim().slice(0, LONGEST_SHEET_NAME) || 'Records',
      rows: [columns.map(labelOf), ...rows.map((row) => columns.map((key) => cellOf(ownValue(row, key))))],
    },
  ]
  const reasons = Object.entries(withheld ?? {}).map(([key, reason]) => [
    labelOf(key),
    typeof reason === 'string' ? reason : JSON.stringify(reason),
  ])
  if (reasons.length > 0) {
    sheets.push({ name: 'Withheld columns', rows: [['Column', 'Why it is empty in this export'], ...reasons] })
  }
  if (typeof page?.next === 'number') {
    const note = `This file holds the first ${page.returned} rows. The table has more; export again from row ${page.next + 1}.`
    sheets.push({ name: 'More rows', rows: [[note]] })
  }
  return sheets
}

/** The records as a workbook, which also says which columns were withheld and whether the table has more rows. */
export function recordsWorkbook(records: RecordSet, labels?: Readonly<Record<string, string>>, name?: string) {
  return writeWorkbookBytes({ sheets: recordSheets(records, labels, name) })
}
