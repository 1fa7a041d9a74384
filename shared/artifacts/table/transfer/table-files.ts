// Writes a table in the formats of all exports. It loads when somebody wants to take a table along.

import { downloadFile, safeFileBase } from '@quendal/kit/download'
import { toast } from '@quendal/kit/notify'
import { exportContent } from '@quendal/print/export/formats/export-content'
import { EXPORT_FORMATS } from '@quendal/print/export/formats/format-table'
import { pointerStep } from '@quendal/print/export/json-pointer'
import type { TransferPayload } from '@quendal/print/export/payload'
import { printMarkdown } from '@quendal/print/markdown/print-markdown'
import type { TableCells } from '@quendal/rich-content/blocks/editors'
import { workbookCell } from '@quendal/workbook/sheets'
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

/** Each column under a name of its own: two that share one would share their values. */
function rowsPayload(table: TableCells, cellOf: (text: string) => string | number = (text) => text): TransferPayload {
  const { headers, rows } = plainTable(table)
  const keys: string[] = []
  for (const [index, header] of headers.entries()) {
    const name = header || `Column ${index + 1}`
    let key = name
    for (let count = 2; keys.includes(key); count++) key = `${name} (${count})`
    keys.push(key)
  }
  return {
    kind: 'rows',
    columns: headers.map((label, index) => ({
      id: String(index),
      label,
      path: pointerStep(keys[index] ?? ''),
      visible: true,
    })),
    rows: rows.map((cells) => Object.fromEntries(keys.map((key, index) => [key, cellOf(cells[index] ?? '')]))),
  }
}

export async function tableText({ table, markdown }: TakenTable, format: string): Promise<string> {
  if (format === 'markdown') return markdown
  const { artifact } = await exportContent(rowsPayload(table), format)
  return artifact.html ?? artifact.plainText
}

export async function downloadTable(taken: TakenTable, format: string): Promise<void> {
  const { table, markdown, title } = taken
  const { extension = 'txt', mime = 'text/plain' } = DOWNLOAD_FORMATS.find(({ id }) => id === format) ?? {}
  const filename = `${safeFileBase(title, 'Table')}.${extension}`
  if (format === 'markdown') return downloadFile(filename, markdown, mime)
  const payload = rowsPayload(table, format === 'xlsx' ? workbookCell : undefined)
  const file = await exportContent(payload, format, { filename, label: title ?? 'Table' })
  downloadFile(filename, file.bytes, file.mime)
}

export function printTable({ markdown, title = 'Table' }: TakenTable): void {
  if (printMarkdown(markdown, { title }) !== 'downloaded') return
  toast.success('Print page downloaded', { description: 'Pop-ups are blocked' })
}
