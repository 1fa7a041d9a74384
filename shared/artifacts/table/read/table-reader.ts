import { type Alignment, parseMarkdownTable, tableAlignments } from '@quendal/rich-content/artifacts/editors'
import { splitTableCells } from '@quendal/rich-content/pipe-tables'

/** A table as it is written. A row may have more or fewer cells than there are headers. */
export interface ReadTable {
  readonly headers: readonly string[]
  readonly rows: readonly (readonly string[])[]
  readonly alignments: readonly Alignment[]
}

interface Known {
  /** The text up to the end of its last whole line. */
  readonly text: string
  readonly table: ReadTable
}

function readWhole(text: string): ReadTable | undefined {
  const table = parseMarkdownTable(text)
  return table && { headers: table.headers, rows: table.rows, alignments: tableAlignments(text) }
}

const rowsOf = (lines: string) =>
  lines
    .split('\n')
    .filter((line) => line.trim() !== '')
    .map(splitTableCells)

/**
 * Reads a table whose text may still grow: what it has read of whole lines it doesn't read again, and their rows stay the
 * same ones, so that nobody draws them again either.
 */
export function createTableReader(): (text: string) => ReadTable | undefined {
  let known: Known | undefined
  return (text) => {
    const earlier = known && text.startsWith(known.text) ? known : undefined
    const end = text.lastIndexOf('\n') + 1
    if (!earlier) {
      const whole = readWhole(text.slice(0, end))
      known = whole && { text: text.slice(0, end), table: whole }
      // The last line may be the one that makes it a table.
      if (!known) return readWhole(text)
    } else if (end > earlier.text.length) {
      const rows = [...earlier.table.rows, ...rowsOf(text.slice(earlier.text.length, end))]
      known = { text: text.slice(0, end), table: { ...earlier.table, rows } }
    }
    const rest = rowsOf(text.slice(end))
    if (!known || rest.length === 0) return known?.table
    return { ...known.table, rows: [...known.table.rows, ...rest] }
  }
}
