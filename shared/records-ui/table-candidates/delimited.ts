import { parseDelimited } from '@quendal/kit/delimited-text'
import { type Place, rowsAndColumns, rowsOf, type TableCandidate, uniqueHeaders } from './candidate'

const LONG_CELL = 80

type Delimiter = ',' | ';' | '\t'

/** Where numbers have decimal commas, and in Switzerland, spreadsheets part the cells of a CSV by semicolons. */
export function csvDelimiterOf(text: string): Delimiter {
  const [first = ''] = text.trimStart().split('\n', 1)
  return first.split(';').length > first.split(',').length ? ';' : ','
}

/**
 * `isFenced`: the text stands in a code fence that calls it CSV or TSV. Elsewhere, only long cells tell prose with
 * commas from CSV.
 */
export function candidateFromDelimited(
  text: string,
  delimiter: Delimiter,
  isFenced: boolean,
  place: Place,
): TableCandidate | undefined {
  // At the ends of the text, tabs are blank cells: a cross table begins with one.
  const { data } = parseDelimited(delimiter === '\t' ? text : text.trim(), {
    delimiter,
    skipEmptyLines: 'greedy',
    strayQuotes: 'literal',
  })
  const [first = [], ...others] = data.map((row) => row.map(String))
  const width = first.length
  const isEven = others.filter((row) => row.length === width).length + 1 >= 0.9 * data.length
  if (others.length === 0 || width < 2 || !isEven) return undefined
  if (delimiter !== '\t' && !isFenced) {
    // Lines of code end with a semicolon.
    if (delimiter === ';' && first.at(-1)?.trim() === '') return undefined
    const cells = [first, ...others].flat()
    if (cells.filter((cell) => cell.trim().length > LONG_CELL).length > 0.2 * cells.length) return undefined
  }
  // A comma that nobody quoted, as in "12,500", moves the cells behind it. The last one would be lost.
  const widest = others.reduce(
    (most, row) => Math.max(most, row.findLastIndex((cell) => cell.trim() !== '') + 1),
    width,
  )
  const headers = uniqueHeaders([...first, ...Array.from({ length: widest - width }, () => '')])
  const rows = rowsOf(headers, others, (row) => row.map((cell) => cell.trim()))
  if (!rows || rows.length === 0) return undefined
  const noun = delimiter === '\t' ? 'pasted spreadsheet cells' : 'CSV'
  const said = `${rowsAndColumns({ headers, rows })} from ${noun}`
  return { kind: delimiter === '\t' ? 'tsv' : 'csv', headers, rows, splits: [], said, ...place }
}
