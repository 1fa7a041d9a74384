// Writes a table in the formats of all exports. It loads when somebody wants to take a table along.

import { groupsDigits } from '@quendal/kit/decimal-sign'
import { downloadFile, safeFileBase } from '@quendal/kit/download'
import { toast } from '@quendal/kit/notify'
import { readWrittenNumber } from '@quendal/kit/written-number'
import { exportContent } from '@quendal/print/export/formats/export-content'
import { EXPORT_FORMATS } from '@quendal/print/export/formats/format-table'
import { pointerStep } from '@quendal/print/export/json-pointer'
import { SHEET_CELL_SUFFIX, type TransferPayload } from '@quendal/print/export/payload'
import type { TransferJson } from '@quendal/print/export/transfer-json'
import { printMarkdown } from '@quendal/print/markdown/print-markdown'
import type { TableCells } from '@quendal/rich-content/artifacts/editors'
import { columnsInEnglish, type SheetCell, workbookRows } from '@quendal/workbook/sheets'
import { plainTable } from './table-source'

/** The table as it is drawn, with its markdown. */
export interface TakenTable {
  readonly table: TableCells
  readonly markdown: string
  readonly title?: string
}

const offered = (mode: 'copy' | 'download') =>
  EXPORT_FORMATS.filter(
    ({ modes, supports }) => modes.includes(mode) && supports({ kind: 'rows', columns: [], rows: [] }),
  )

export const COPY_FORMATS = offered('copy')
export const DOWNLOAD_FORMATS = offered('download')

const typedCell = (cell: SheetCell): TransferJson =>
  typeof cell === 'string' ? null : ({ t: 'n', ...(typeof cell === 'object' ? cell : { v: cell }) } as TransferJson)

/**
 * The rows as spreadsheets on the person's computer take them in: where decimals have a comma, the "1,204" of an English answer
 * would be little more than one. In a column without thousands and currencies, "3.05" may be a day, and stays.
 */
function rowsForSheets(rows: readonly (readonly string[])[]): readonly (readonly string[])[] {
  if (groupsDigits(',')) return rows
  const columns = columnsInEnglish(rows).map((texts) => {
    const numbers = texts.map(readWrittenNumber)
    const hasNoDays = numbers.some((number) => number && (number.whole.includes(',') || number.before + number.behind))
    if (!hasNoDays) return []
    return numbers.map((number, row) => {
      if (!number) return undefined
      const { whole, fraction } = number
      return texts[row]?.replace(whole + fraction, whole.replaceAll(',', '') + fraction.replace('.', ','))
    })
  })
  return rows.map((cells, row) => cells.map((text, column) => columns[column]?.[row] ?? text))
}

/** Each column under a name of its own: two that share one would share their values. */
function rowsPayload(table: TableCells, format: string): TransferPayload {
  const isForWorkbook = format === 'xlsx'
  const { headers, rows: texts } = plainTable(table)
  const rows = format === 'tsv' ? rowsForSheets(texts) : texts
  const keys: string[] = []
  for (const [index, header] of headers.entries()) {
    const name = header || `Column ${index + 1}`
    let key = name
    for (let count = 2; keys.includes(key); count++) key = `${name} (${count})`
    keys.push(key)
  }
  const columns = headers.map((label, index) => ({
    id: String(index),
    label,
    path: pointerStep(keys[index] ?? ''),
    visible: true,
  }))
  // In a workbook each text column gets a hidden column with the numbers that its texts mean.
  const typedRows = isForWorkbook ? workbookRows(rows) : []
  const typed = isForWorkbook ? columns.map(({ id }) => id + SHEET_CELL_SUFFIX) : []
  return {
    kind: 'rows',
    columns: [...columns, ...typed.map((id) => ({ id, label: id, path: pointerStep(id), visible: false }))],
    rows: rows.map((cells, row) =>
      Object.fromEntries([
        ...keys.map((key, index): [string, TransferJson] => [key, cells[index] ?? '']),
        ...typed.map((id, index): [string, TransferJson] => [id, typedCell(typedRows[row]?.[index] ?? '')]),
      ]),
    ),
  }
}

export async function tableText({ table, markdown }: TakenTable, format: string): Promise<string> {
  if (format === 'markdown') return markdown
  const { artifact } = await exportContent(rowsPayload(table, format), format)
  return artifact.html ?? artifact.plainText
}

/** Makes the file in any format but markdown. */
export function tableFile({ table, title = 'Table' }: TakenTable, format: string, filename: string) {
  return exportContent(rowsPayload(table, format), format, { filename, label: title })
}

export async function downloadTable(taken: TakenTable, format: string): Promise<void> {
  const { extension = 'txt', mime = 'text/plain' } = DOWNLOAD_FORMATS.find(({ id }) => id === format) ?? {}
  const filename = `${safeFileBase(taken.title, 'Table')}.${extension}`
  if (format === 'markdown') return downloadFile(filename, await tableText(taken, format), mime)
  const file = await tableFile(taken, format, filename)
  downloadFile(filename, file.bytes, file.mime)
}

export function printTable({ markdown, title = 'Table' }: TakenTable): void {
  if (printMarkdown(markdown, { title }) !== 'downloaded') return
  toast.success('Print page downloaded', { description: 'Pop-ups are blocked' })
}
