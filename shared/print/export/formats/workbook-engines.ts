/*
 * Writes XLSX files from two sources: table rows, which become a single sheet, and a prepared
 * workbook, which keeps its own sheets. Both engines start from a copy of the draft's omissions,
 * fit the cells and note what was cut, and only then write the bytes. The signal is checked before
 * this work and after the writing. Beside the bytes, the artifact carries tab-separated text of
 * the table or of the first sheet.
 */
import { delimitedText } from '@quendal/kit/delimited-text'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { sheetCell } from '@quendal/rich-content/json/viewer/rows'
import {
  fittingCell,
  LONGEST_SHEET_NAME,
  type SheetCell,
  type WorkbookSheet,
  type WorkbookSpec,
  withoutForbiddenSigns,
  writeWorkbookBytes,
} from '@quendal/workbook'
import { readPointer } from '../json-pointer'
import { SHEET_CELL_SUFFIX, type TransferColumn, type TransferOmission } from '../payload'
import { TransferError } from '../transfer-error'
import type { TransferRow } from '../transfer-json'
import { artifactOf, type ExportEngine, MIME, throwIfCanceled } from './export-format'
import { exportText, writtenColumns } from './export-text'

/** The cell as a workbook can hold it. What that cuts off is noted. */
function fitting(cell: SheetCell, path: () => string, omissions: TransferOmission[]): SheetCell {
  const { cell: fitted, cut } = fittingCell(cell)
  if (cut > 0) omissions.push({ path: path(), reason: 'truncated', count: cut })
  return fitted
}

/** A number with its format, from the column that carries typed cells for this one. */
function typedCell(row: TransferRow, companion: TransferColumn | undefined): SheetCell {
  const cell = companion && readPointer(row, companion.path)
  // Anything but a finite number of type `n` gives undefined, as does a missing companion, and the
  // caller then falls back to the plain value. The result is built anew from `v` and `z`, so other
  // members of the cell in the data don't reach the workbook.
  if (!isRecord(cell) || cell.t !== 'n' || !isFiniteNumber(cell.v)) return undefined
  return { t: 'n', v: cell.v, ...(typeof cell.z === 'string' && { z: cell.z }) }
}

/**
 * The name is cut last, after signs and spaces are gone, so these don't use up its length.
 * `Sales.xlsx` gives `Sales`, and `.xlsx`, of which nothing is left, gives `Data`.
 */
const sheetNameOf = (filename: string) =>
  withoutForbiddenSigns(filename.replace(/\.xlsx$/i, ''))
    .trim()
    .slice(0, LONGEST_SHEET_NAME) || 'Data'

/** A table as a workbook. */
export const xlsxEngine: ExportEngine = {
  async build(draft, { filename = 'export.xlsx' }, signal) {
    throwIfCanceled(signal)
    const { payload } = draft
    if (payload.kind !== 'rows') {
      throw new TransferError(
        'unsupported-format',
        'An Excel workbook needs table rows. Download it as CSV or JSON instead.',
      )
    }
    const omissions = [...draft.omissions]
    // The companion is sought among all the payload's columns, because `writtenColumns` may have
    // dropped it as hidden.
    const columns = writtenColumns(payload).map((column) => ({
      ...column,
      companion: payload.columns.find(({ id }) => id === column.id + SHEET_CELL_SUFFIX),
    }))
    const rows = payload.rows.map((row, index) =>
      columns.map(
        ({ path, companion }) =>
          typedCell(row, companion) ??
          fitting(sheetCell(readPointer(row, path)), () => `/rows/${index}${path}`, omissions),
      ),
    )
    // Labels fill the sheet's first row, so row 0 of the payload lands in the second, though its
    // omissions still say `/rows/0`.
    const sheet = { name: sheetNameOf(filename), rows: [columns.map(({ label }) => fittingCell(label).cell), ...rows] }
    const bytes = await writeWorkbookBytes({ sheets: [sheet] })
    throwIfCanceled(signal)
    // Omissions noted for this text stay out of the list, which speaks of the workbook's cells.
    const { plainText } = exportText(draft, 'tsv')
    return artifactOf(draft, { format: 'xlsx', plainText, filename, mime: MIME.workbook, bytes, omissions })
  },
}

/**
 * The test for null is needed because its `typeof` is also `object`.
 */
const plainValue = (cell: SheetCell) => (typeof cell === 'object' && cell !== null ? cell.v : cell)

/** A workbook that somebody has prepared, with sheets, formulas and formats of its own. */
export const workbookEngine: ExportEngine = {
  async build(draft, { filename = 'workbook.xlsx' }, signal) {
    throwIfCanceled(signal)
    const { payload } = draft
    if (payload.kind !== 'registered' || payload.format !== 'workbook') {
      throw new TransferError(
        'unsupported-format',
        'A formatted workbook needs workbook content. Download the table as Excel instead.',
      )
    }
    const omissions = [...draft.omissions]
    const { sheets } = payload.value as unknown as WorkbookSpec
    // Sheets and rows are built anew, so the draft's own stay as they were. Places count from 0:
    // `/sheets/0/rows/4/2` is the third cell in the fifth row of the first sheet.
    const fitted = sheets.map(
      (sheet, at): WorkbookSheet => ({
        ...sheet,
        rows: sheet.rows.map((row, r) =>
          row.map((cell, c) => fitting(cell, () => `/sheets/${at}/rows/${r}/${c}`, omissions)),
        ),
      }),
    )
    const bytes = await writeWorkbookBytes({ sheets: fitted })
    throwIfCanceled(signal)
    // The text comes from the first sheet alone, and a workbook without sheets gives no rows.
    const plainText = delimitedText(
      (sheets[0]?.rows ?? []).map((row) => row.map(plainValue)),
      { format: 'tsv' },
    )
    return artifactOf(draft, { format: 'xlsx-workbook', plainText, filename, mime: MIME.workbook, bytes, omissions })
  },
}
