// Without a network, rows come from what was stored of earlier reads. Whoever has saved a cell since, and loads the page anew,
// must not see the value before it.
import type { DataPortRow } from '@quendal/data/entity'
import { storingHost } from '@quendal/data/query/storing-host'
import { numberOr, recordOf } from '@quendal/data/stored-values'
import { pageStorage, storedJson } from '@quendal/kit/page-storage'

/** Its beginning has it go with all else that applets keep, when somebody signs out. */
const STORED = 'quendal.applets.written-cells'
const MOST_CHARACTERS = 100_000

/** By column, each with the version of the row that it came with. Others may have changed the rest of the row in between. */
type WrittenCells = Readonly<Record<string, { readonly value: unknown; readonly version: number }>>

const writtenCells = () =>
  recordOf(storedJson(pageStorage('localStorage'), STORED)) as Readonly<Record<string, WrittenCells>>

/** Remembers what has been saved in these columns of the row. */
export function noteWrittenCells(row: DataPortRow, columns: readonly string[]): void {
  if (!storingHost()) return
  const { [row._id]: before, ...others } = writtenCells()
  const version = numberOr(row._version, 0)
  const cells = columns.filter((column) => column in row).map((column) => [column, { value: row[column], version }])
  // The latest stay longest.
  let rows = [...Object.entries(others), [row._id, { ...before, ...Object.fromEntries(cells) }]]
  while (JSON.stringify(rows).length > MOST_CHARACTERS) rows = rows.slice(Math.ceil(rows.length / 2))
  try {
    pageStorage('localStorage')?.setItem(STORED, JSON.stringify(Object.fromEntries(rows)))
  } catch {
    // Without room, the page still says that the latest changes may be missing.
  }
}

/** The rows as they were read, with what has been saved since where the reads may be old. */
export function withWrittenCells(rows: readonly DataPortRow[]): readonly DataPortRow[] {
  if (!storingHost()?.mayShowOld()) return rows
  const written = writtenCells()
  return rows.map((row) => {
    const newer = Object.entries(written[row._id] ?? {}).filter(
      ([column, { version }]) => column in row && version > numberOr(row._version, 0),
    )
    return { ...row, ...Object.fromEntries(newer.map(([column, { value }]) => [column, value])) }
  })
}
