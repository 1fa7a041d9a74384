import type { CellObject, Sheet2JSONOpts, WorkSheet } from '@e965/xlsx'
import { loadChunk } from '@quendal/kit/chunk-loading'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { ownValue } from '@quendal/kit/own-value'
import type { CellAddress, CellRange } from './sheets'

interface CellView {
  /** The type, as in `WorkbookCell`. */
  readonly t: string
  readonly v?: CellObject['v']
  /** As the sheet shows it. */
  readonly w?: string
  readonly f?: string
  readonly styled: boolean
}

export interface SheetView {
  readonly name: string
  /** From the first used cell to the last. */
  readonly range: CellRange | null
  readonly merges: readonly CellRange[]
  cell(row: number, column: number): CellView | null
  cells(): Iterable<readonly [CellAddress, CellView]>
  /** All rows as lists of values. */
  grid(options?: Sheet2JSONOpts): unknown[][]
  /** The rows after the first, which names their values. */
  records(options?: Sheet2JSONOpts): Record<string, unknown>[]
}

export interface ReadWorkbook {
  readonly sheetNames: readonly string[]
  readonly sheets: readonly SheetView[]
  sheet(name: string): SheetView | undefined
}

/** What a reader needs of each cell besides its value. */
export interface ReadOptions {
  readonly dates?: boolean
  readonly formulas?: boolean
  readonly styles?: boolean
}

/** The library that reads workbooks. */
export const loadSheetJs = () => loadChunk(() => import('@e965/xlsx'))

type SheetJs = Awaited<ReturnType<typeof loadSheetJs>>

async function bytesOf(data: string | Uint8Array | ArrayBuffer | Blob): Promise<Uint8Array> {
  if (typeof data === 'string') return new TextEncoder().encode(data)
  return data instanceof Uint8Array ? data : new Uint8Array(data instanceof Blob ? await data.arrayBuffer() : data)
}

/** The library would read the letters of a text file one byte at a time. */
function isUtf8(bytes: Uint8Array): boolean {
  return nullIfThrown(() => new TextDecoder('utf-8', { fatal: true }).decode(bytes)) !== null
}

export async function readWorkbookBytes(
  data: string | Uint8Array | ArrayBuffer | Blob,
  { dates = false, formulas = false, styles = false }: ReadOptions = {},
): Promise<ReadWorkbook> {
  const [library, bytes] = await Promise.all([loadSheetJs(), bytesOf(data)])
  const { SheetNames, Sheets } = library.read(bytes, {
    type: 'array',
    cellDates: dates,
    cellFormula: formulas,
    cellStyles: styles,
    ...(isUtf8(bytes) && { codepage: 65001 }),
  })
  const sheets = SheetNames.flatMap((name) => {
    const sheet = ownValue(Sheets, name)
    return sheet ? [sheetView(name, sheet, library)] : []
  })
  return { sheetNames: SheetNames, sheets, sheet: (name) => sheets.find((sheet) => sheet.name === name) }
}

const cellView = ({ t, v, w, f, s }: CellObject): CellView => ({
  t,
  ...(v !== undefined && { v }),
  ...(w !== undefined && { w }),
  ...(f && { f }),
  styled: s !== undefined,
})

function sheetView(name: string, sheet: WorkSheet, { utils }: SheetJs): SheetView {
  const at = (address: string): CellObject | undefined => ownValue(sheet, address)
  return {
    name,
    range: sheet['!ref'] ? utils.decode_range(sheet['!ref']) : null,
    merges: structuredClone(sheet['!merges'] ?? []),
    cell(row, column) {
      const cell = at(utils.encode_cell({ r: row, c: column }))
      return cell ? cellView(cell) : null
    },
    *cells() {
      for (const address of Object.keys(sheet)) {
        const cell = at(address)
        // The library keeps what belongs to the whole sheet under such names.
        if (cell && !address.startsWith('!')) yield [utils.decode_cell(address), cellView(cell)]
      }
    },
    grid: (options) => utils.sheet_to_json<unknown[]>(sheet, { ...options, header: 1 }),
    records: (options) => utils.sheet_to_json<Record<string, unknown>>(sheet, options),
  }
}
