// Reads JSON values as tables, and saves them as files.
import { downloadFile } from '@quendal/kit/download'
import { ownValue } from '@quendal/kit/own-value'
import { withoutUnseenTexts } from '@quendal/kit/unseen-text'
import { fittingCell, type SheetCell, writeWorkbookBytes } from '@quendal/workbook'
import { isExactNumber, jsonTextOf, parseExactly, readJsonText } from '../../source/json-text/format'
import { isJsonObject } from './tables'

type JsonInput = { readonly ok: true; readonly value: unknown } | { readonly ok: false; readonly error: string }

/**
 * Faults come back as a result and not as an exception. Blank text is answered first, with a
 * message of its own. Numbers that would lose digits stay exact, so an id such as
 * 12345678901234567890 can be written out again unchanged.
 */
export function parseJsonInput(text: string): JsonInput {
  if (text.trim() === '') return { ok: false, error: 'Empty input' }
  const json = readJsonText(text)
  return json.fault ? { ok: false, error: json.fault.message } : { ok: true, value: parseExactly(json) }
}

type Row = Readonly<Record<string, unknown>>

export interface TabularShape {
  readonly isTabular: boolean
  readonly rows: readonly Row[]
  readonly columns: readonly string[]
  readonly source: 'array-of-objects' | 'matrix' | 'wrapped-array' | 'none'
  /** The member that holds a wrapped array. */
  readonly wrapperKey?: string
}

const NO_TABLE: TabularShape = { isTabular: false, rows: [], columns: [], source: 'none' }

/** Reads a value as one table, if it is nothing else. */
export function detectTabular(value: unknown): TabularShape {
  if (Array.isArray(value)) return tableOfArray(value)
  // Only an object with exactly one member can wrap a table: { rows: [{ a: 1 }] } gives the
  // wrapperKey "rows", while a second member of any sort means no table.
  const [only, ...others] = isJsonObject(value) ? Object.entries(value) : []
  if (!only || others.length > 0 || !Array.isArray(only[1])) return NO_TABLE
  const table = tableOfArray(only[1])
  return table.isTabular ? { ...table, source: 'wrapped-array', wrapperKey: only[0] } : NO_TABLE
}

function tableOfArray(list: readonly unknown[]): TabularShape {
  const [first] = list
  // This is the empty list, which has no first item to judge by.
  if (first === undefined) return NO_TABLE
  if (list.every(isJsonObject)) {
    // A set keeps the order in which keys first appear, so [{ a: 1 }, { b: 2 }] gives the columns
    // a and b. The rows stay as they are and may lack some of the columns.
    const columns = new Set<string>()
    for (const row of list) for (const key of Object.keys(row)) columns.add(key)
    return { isTabular: true, rows: list, columns: [...columns], source: 'array-of-objects' }
  }
  // Each row must be as long as the first: [[1, 2], [3]] is no table.
  if (!Array.isArray(first) || !list.every((row) => Array.isArray(row) && row.length === first.length)) return NO_TABLE
  const matrix = list as readonly (readonly unknown[])[]
  // A first row of strings alone is taken for the header and left out of the rows. Otherwise the
  // columns are named col_1, col_2 and so on, and the first row stays data.
  const hasHeaders = first.every((cell) => typeof cell === 'string')
  const columns = hasHeaders ? withUniqueNames(first) : first.map((_, index) => `col_${index + 1}`)
  const rows = matrix
    .slice(hasHeaders ? 1 : 0)
    .map((cells) => Object.fromEntries(columns.map((column, index) => [column, cells[index]])))
  return { isTabular: true, rows, columns, source: 'matrix' }
}

/** Equal headers would be one column: the second is "name 2". */
function withUniqueNames(headers: readonly string[]): string[] {
  // It holds all given headers from the start, so that a made-up name can't take one that comes
  // later. For a, "a 2", a, the third tries "a 2", finds it used and becomes "a 3".
  const used = new Set(headers)
  const seen = new Set<string>()
  const counts = new Map<string, number>()
  return headers.map((header) => {
    let name = header
    if (seen.has(header)) {
      let count = counts.get(header) ?? 1
      do name = `${header} ${++count}`
      while (used.has(name))
      // The next equal header goes on from this number instead of trying all the earlier ones
      // again.
      counts.set(header, count)
      used.add(name)
    }
    seen.add(header)
    return name
  })
}

export const toNdjson = (rows: readonly unknown[]): string => rows.map((row) => jsonTextOf(row)).join('\n')

/** "json-" and the time in UTC, as in "json-2025-03-04T05-06-07". */
export const jsonFileStem = (): string => `json-${new Date().toISOString().slice(0, 19).replaceAll(':', '-')}`

export const downloadText = (name: string, text: string, type = 'text/plain'): void =>
  downloadFile(name, text, `${type};charset=utf-8`)

const WORKBOOK_TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'

export async function downloadWorkbook(
  rows: readonly Row[],
  columns: readonly string[],
  fileName: string,
): Promise<void> {
  // Cells are read in the order of the columns, so that they line up with the header row that is
  // put before them.
  const cells = rows.map((row) => columns.map((column) => fittingCell(sheetCell(ownValue(row, column))).cell))
  const bytes = await writeWorkbookBytes({ sheets: [{ name: 'Data', rows: withoutUnseenTexts([columns, ...cells]) }] })
  downloadFile(fileName, new Blob([bytes as BlobPart]), WORKBOOK_TYPE)
}

/** Workbooks keep 15 digits of a number; a longer whole one, such as an id, goes in as a text. */
const LARGEST_WHOLE = 1e15

export function sheetCell(value: unknown): SheetCell {
  if (value === undefined || value === null) return null
  // This comes before the test for objects, since an exact number is an object too. Fractions
  // become plain numbers and may be rounded. Whole numbers stay text, and so does 1e400, which
  // would be Infinity as a number.
  if (isExactNumber(value)) {
    const number = Number(value.rawJSON)
    return Number.isFinite(number) && !Number.isInteger(number) ? number : value.rawJSON
  }
  if (typeof value === 'object') return jsonTextOf(value)
  if (typeof value === 'number')
    return Number.isInteger(value) && Math.abs(value) >= LARGEST_WHOLE ? String(value) : value
  return typeof value === 'boolean' ? value : String(value)
}
