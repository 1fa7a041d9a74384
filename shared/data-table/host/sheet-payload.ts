import type { CopyControlsSettings } from '@quendal/design-system/copy-buttons'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { isRecord, textOf } from '@quendal/kit/unknown-value'
import { pointerStep } from '@quendal/print/export/json-pointer'
import type { TransferPayload } from '@quendal/print/export/payload'
import { type TransferJson, toTransferJson } from '@quendal/print/export/transfer-json'

type SheetPayload = Extract<TransferPayload, { kind: 'rows' }>

/** What isn't plain JSON leaves as the text that people see: one such value must not keep the whole table back. */
const plainValue = (value: unknown): TransferJson =>
  value === undefined || value === null ? null : (nullIfThrown(() => toTransferJson(value)) ?? textOf(value))

/** The rows of a sheet, for what writes files and tables. */
export function sheetPayload(sheet: CopyControlsSettings['export']): SheetPayload {
  const rows = (sheet?.sheetRows?.() ?? []).filter(isRecord)
  const columns = sheet?.sheetColumns?.() ?? Object.keys(rows[0] ?? {}).map((id) => ({ id, label: id }))
  return {
    kind: 'rows',
    columns: columns.map(({ id, label }) => ({ id, label, path: pointerStep(id), visible: true })),
    rows: rows.map((row) => Object.fromEntries(columns.map(({ id }) => [id, plainValue(row[id])]))),
  }
}
