/*
 * Edits a pipe table as a grid whose rows and columns remember their former places in `source`.
 * `modelOf` reads cells and alignments; `write` goes back to the original lines, arranges their
 * cells by those places and then puts in the new text, so that what is untouched can keep its
 * spacing. The order counts: the places refer to cells as they were read, so arranging comes
 * before rewriting. `serialize` reads a changed text back and keeps the old one when the write is
 * refused.
 */
import { splitTableCells } from '@quendal/rich-content/pipe-tables'
import { columnLabel, gridCells, gridFields, gridRows } from './columns'
import {
  areAsRead,
  type BlockControlDefinition,
  type ControlField,
  type ControlModel,
  type ControlRefusal,
  type ControlRow,
  rowsAt,
  sourceOf,
  textAt,
} from './definition'
import { readTableCells, TableWriteRefused, tableAlignments } from './markdown-table'
import { tableLinesOf, withDataLines } from './markdown-table/lines'
import { alignmentOf } from './markdown-table/read'
import { checkReadBack } from './markdown-table/read-back'
import {
  cellWith,
  freshRow,
  layoutOf,
  lineEndOf,
  lineOf,
  pipeStyleOf,
  rewriteRow,
  withPipesAround,
} from './markdown-table/rows'

const NOT_PLAIN: ControlRefusal = { error: 'Only a plain markdown table can be edited with controls.' }

/**
 * These are both the choices of the field and the values that `write` accepts; another value
 * leaves the delimiter cell alone.
 */
const ALIGNMENTS = [
  { value: 'left', label: 'Left' },
  { value: 'center', label: 'Center' },
  { value: 'right', label: 'Right' },
]

const alignKey = (place: number) => `align:${place}`

function modelOf(source: string): ControlModel | ControlRefusal {
  const table = readTableCells(source)
  if (!table) return NOT_PLAIN
  const { headers, rows } = table
  const alignments = tableAlignments(source)
  return {
    columns: headers.map((header, index) => ({ source: index, header })),
    rows: gridRows(rows, headers.length),
    ...Object.fromEntries(headers.map((_, column) => [alignKey(column), alignments[column] ?? 'left'])),
  }
}

function fieldsOf(model: ControlModel): ControlField[] {
  const columns = rowsAt(model, 'columns')
  return [
    ...columns.map(
      (column, position) =>
        ({
          kind: 'choice',
          key: alignKey(sourceOf(column) ?? position),
          label: columnLabel(column, position),
          options: ALIGNMENTS,
        }) as const,
    ),
    ...gridFields(model, () => ({})),
  ]
}

/** The delimiter cell for another alignment, as wide as it was. */
function alignedCell(raw: string, alignment: string): string {
  const cell = raw.trim()
  if (alignmentOf(cell) === alignment) return raw
  const before = alignment === 'center' || (alignment === 'left' && cell.startsWith(':')) ? ':' : ''
  const after = alignment === 'center' || alignment === 'right' ? ':' : ''
  // The colons take the room of dashes: `---` becomes `:-:` when centred. One dash has to stay, so
  // `--` grows to three characters.
  const dashes = '-'.repeat(Math.max(1, cell.length - before.length - after.length))
  return raw.replace(cell, before + dashes + after)
}

/** Moves the cells of a line to where the columns are to stand. */
function arranged(
  line: string,
  columns: readonly ControlRow[],
  width: number,
  newCell: (column: ControlRow) => string,
) {
  if (areAsRead(columns, width)) return line
  const layout = layoutOf(line)
  // A new column and a cell missing from a short row both get `newCell`.
  const cells = columns.map((column) => layout.cells[sourceOf(column) ?? -1] ?? newCell(column))
  // Cells beyond the header's width belong to no column, so they stay at the end.
  return lineOf(withPipesAround({ ...layout, cells: [...cells, ...layout.cells.slice(width)] }))
}

function write(model: ControlModel, source: string): string {
  const table = tableLinesOf(source)
  if (!table) return source
  const { header, delimiter, data } = table
  const lines = [...table.lines]
  const headerLine = lines[header] ?? ''
  const width = splitTableCells(headerLine).length
  if (width === 0) return source
  const columns = rowsAt(model, 'columns')
  const rows = rowsAt(model, 'rows')
  const style = pipeStyleOf(headerLine)
  const [firstCell] = layoutOf(headerLine).cells
  // New cells copy the header's padding: none after `|a|b|`, one space after `| a | b |`.
  const blank = firstCell === undefined || /^\s/.test(firstCell) ? ' ' : ''

  const headers = columns.map((column) => textAt(column, 'header'))
  const newHeader = (column: ControlRow) =>
    textAt(column, 'header') ? cellWith(blank, textAt(column, 'header')) : blank
  lines[header] = rewriteRow(arranged(headerLine, columns, width, newHeader), headers)

  const delimiters = layoutOf(arranged(lines[delimiter] ?? '', columns, width, () => `${blank}---${blank}`))
  const aligned = delimiters.cells.map((cell, position) => {
    // The alignment is looked up by the column's former place: one moved from 2 to 0 still reads
    // `align:2`. New columns and surplus cells have no such place and keep their delimiter.
    const place = sourceOf(columns[position] ?? {})
    const alignment = place === undefined ? '' : textAt(model, alignKey(place))
    return ALIGNMENTS.some(({ value }) => value === alignment) ? alignedCell(cell, alignment) : cell
  })
  lines[delimiter] = lineOf({ ...delimiters, cells: aligned })

  const cellsIn = gridCells(columns)
  const written = rows.map((row) => {
    const cells = cellsIn(row)
    const line = lines[data[sourceOf(row) ?? -1] ?? -1]
    // The lines are joined with a line feed alone, so a new one takes its line end from the
    // header.
    if (line === undefined) return freshRow(cells, style) + lineEndOf(headerLine)
    return rewriteRow(
      arranged(line, columns, width, () => blank),
      cells,
    )
  })
  // When rows were added, removed or moved, the data lines are laid out anew; otherwise each goes
  // back to its own place.
  if (!areAsRead(rows, data.length)) return withDataLines({ ...table, lines }, written).join('\n')
  for (const [index, place] of data.entries()) lines[place] = written[index] ?? ''
  return lines.join('\n')
}

const withLineFeeds = (text: string) => text.replaceAll('\r\n', '\n')

export const tableControl: BlockControlDefinition = {
  type: 'table',
  parse: modelOf,
  fields: fieldsOf,
  serialize: (model, source) => {
    try {
      const next = write(model, source)
      // Line ends are made alike on both sides, so the check is about the table and not about
      // carriage returns.
      if (next !== source) checkReadBack(withLineFeeds(next), withLineFeeds(source))
      return next
    } catch (error) {
      // A cell that would split its table is not written.
      if (error instanceof TableWriteRefused) return source
      throw error
    }
  },
}
