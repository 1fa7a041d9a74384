// The tables of a text as a workbook, each on a sheet of its own.
import { type WorkbookSheet, workbookCell, workbookRows } from '@quendal/workbook/sheets'
import { parseDocument } from '../document/tree/parse-document'
import { hasHeads, withInnerBlocks } from '../document/tree/parts'
import { plainText } from '../document/tree/plain-text'
import type { TransferPayload } from '../export/payload'
import type { TransferJson } from '../export/transfer-json'

/** A sheet has the name of its table, or else that of the heading above it. */
export function tablesWorkbook(text: string): TransferPayload {
  const sheets: WorkbookSheet[] = []
  let heading = 'Table'
  for (const block of parseDocument(text).sections.flatMap(({ blocks }) => blocks.flatMap(withInnerBlocks))) {
    if (block.type === 'heading') heading = block.plain || heading
    if (block.type !== 'table') continue
    const [header = [], ...texts] = [block.header, ...block.rows].map((row) =>
      row.map((cell) => plainText(cell).trim()),
    )
    const heads = hasHeads(block) ? [header.map(workbookCell)] : []
    const rows = [...heads, ...workbookRows(texts)]
    sheets.push({ name: block.caption ? plainText(block.caption.children) || heading : heading, rows })
  }
  return { kind: 'registered', format: 'workbook', value: { sheets } as unknown as TransferJson }
}
