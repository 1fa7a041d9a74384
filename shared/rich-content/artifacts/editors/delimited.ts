/*
 * Edits comma- and tab-separated text as a grid of columns and rows, keeping the raw text of what
 * didn't change. Reading scans the text into rows with their positions, and the first row that
 * isn't blank becomes the header. Saving scans the same text again, matches the model's columns
 * and rows to the old ones by their source numbers, and lets one writer produce the text of each
 * row. Rows still in their old order are replaced where they stand; otherwise the body is joined
 * anew with the old gaps between rows.
 */
import {
  type DelimitedField,
  delimitedCell,
  detectLineBreak,
  isGuardedFormula,
  parseDelimited,
  scanDelimited,
  unguardFormula,
} from '@quendal/kit/delimited-text'
import { columnKey, gridCells, gridFields, gridRows } from './columns'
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
import { applySplices, applySplicesWithin, type Splice } from './positioned-json'

const NOT_PLAIN: ControlRefusal = { error: 'Only plain delimited rows can be edited with controls.' }

/** A row of the text, with what its cells say. */
interface ReadRow {
  readonly start: number
  readonly end: number
  readonly fields: readonly DelimitedField[]
  /**
   * Unguarded and trimmed, so they can differ from the raw text of `fields`. Comparing against
   * them shows whether a cell was edited.
   */
  readonly cells: readonly string[]
}

interface ReadGrid {
  readonly header: ReadRow
  readonly body: readonly ReadRow[]
  readonly lineBreak: string
}

/** The rows that aren't blank, as lists of cells. */
export const parseDelimitedGrid = (source: string, delimiter: string): string[][] =>
  parseDelimited(source, { delimiter, skipEmptyLines: 'greedy' }).data.map((row) => row.map((cell) => cell.trim()))

function readGrid(source: string, delimiter: string): ReadGrid | ControlRefusal {
  const lineBreak = detectLineBreak(source)
  const { rows, errors } = scanDelimited(source, { delimiter, lineBreak })
  // Blank rows are left out here, so a body index, and with it a row's source, counts only the
  // rows that say something.
  const [header, ...body] = rows.flatMap((row): ReadRow[] => {
    const cells = row.fields.map(({ value }) => unguardFormula(value).trim())
    return cells.some((cell) => cell !== '') ? [{ ...row, cells }] : []
  })
  return header && errors.length === 0 ? { header, body, lineBreak } : NOT_PLAIN
}

function modelOf({ header, body }: ReadGrid): ControlModel {
  return {
    columns: header.cells.map((text, source) => ({ source, header: text })),
    rows: gridRows(
      body.map(({ cells }) => cells),
      header.cells.length,
    ),
  }
}

function fieldsOf(model: ControlModel): ControlField[] {
  const columns = rowsAt(model, 'columns')
  // Blank rows are no rows to whoever reads the text, so a new one says something.
  return gridFields(model, ({ length }) => ({ [columnKey(columns[0] ?? {}, 0)]: `Row ${length + 1}` }))
}

/** Writes a grid's rows for the columns that it is to have. */
class RowWriter {
  readonly #source: string
  readonly #delimiter: string
  readonly #columns: readonly ControlRow[]
  readonly #width: number

  constructor(source: string, delimiter: string, columns: readonly ControlRow[], width: number) {
    this.#source = source
    this.#delimiter = delimiter
    this.#columns = columns
    this.#width = width
  }

  /**
   * While the columns are as read, an old row is patched in place; once one is added, removed or
   * moved, the row is put together again. The header goes through here too.
   */
  row(cells: readonly string[], old?: ReadRow): string {
    if (!old) return cells.map((cell) => this.#cell(cell)).join(this.#delimiter)
    return areAsRead(this.#columns, this.#width) ? this.#changed(cells, old) : this.#rearranged(cells, old)
  }

  #rawOf({ start, end }: DelimitedField): string {
    return this.#source.slice(start, end)
  }

  /**
   * A field that was quoted stays quoted. In a grid of one column an empty value is quoted as
   * well, since it would otherwise leave an empty line.
   */
  #cell(value: string, old?: DelimitedField): string {
    const raw = old ? this.#rawOf(old) : ''
    const written = (text: string) =>
      delimitedCell(text, {
        delimiter: this.#delimiter,
        spreadsheetSafe: false,
        forceQuote: raw.startsWith('"') || (this.#columns.length === 1 && value === ''),
      }).text
    const text = written(value)
    // Padding around an unquoted field survives: "  12 " changed to 15 becomes "  15 ". A quoted
    // text gets none, because a space before the opening quote would stop it from being the
    // field's first character.
    const isBare = text.startsWith('"') || raw.trim() === ''
    const before = isBare ? '' : raw.slice(0, raw.length - raw.trimStart().length)
    const after = isBare ? '' : raw.slice(raw.trimEnd().length)
    // Readers take one apostrophe from before a formula, but only where the field begins with it.
    return before + (before === '' && isGuardedFormula(value) ? written(`'${value}`) : text) + after
  }

  #changed(cells: readonly string[], old: ReadRow): string {
    const splices: Splice[] = old.fields.flatMap((field, index) => {
      const cell = cells[index]
      if (cell === undefined || cell === old.cells[index]) return []
      return [{ start: field.start, end: field.end, text: this.#cell(cell, field) }]
    })
    // Covers rows shorter than the header. For the old row a,b and the cells a, b, empty, d, the
    // last filled index is 3, so an empty cell and d are added: a,b,,d. If both further cells are
    // empty, nothing is added and the row stays short.
    const further = cells.slice(old.fields.length, cells.findLastIndex((cell) => cell !== '') + 1)
    const addition = further.map((cell) => this.#delimiter + this.#cell(cell)).join('')
    return applySplicesWithin(this.#source, old, splices) + addition
  }

  #rearranged(cells: readonly string[], old: ReadRow): string {
    const written = this.#columns.map((column, index) => {
      const place = sourceOf(column)
      const cell = cells[index] ?? ''
      const field = place === undefined ? undefined : old.fields[place]
      return field && place !== undefined && cell === old.cells[place] ? this.#rawOf(field) : this.#cell(cell, field)
    })
    // Fields past the header's width belong to no column, so they follow at the end. Under three
    // headers, the row 1,2,3,4 without its second column becomes 1,3,4.
    const beyond = old.fields.slice(this.#width).map((field) => this.#rawOf(field))
    return [...written, ...beyond].join(this.#delimiter)
  }
}

function serialize(model: ControlModel, source: string, delimiter: string): string {
  const grid = readGrid(source, delimiter)
  if ('error' in grid) return source
  const { header, body, lineBreak } = grid
  const columns = rowsAt(model, 'columns')
  // Without any header the first row would be taken for them.
  if (columns.every((column) => textAt(column, 'header').trim() === '')) return source
  const rows = rowsAt(model, 'rows')
  const writer = new RowWriter(source, delimiter, columns, header.cells.length)
  const headerText = writer.row(
    columns.map((column) => textAt(column, 'header')),
    header,
  )
  const cellsIn = gridCells(columns)
  // A row without a source looks up index -1, finds no old row and is written as new.
  const rowTexts = rows.map((row) => writer.row(cellsIn(row), body[sourceOf(row) ?? -1]))
  const old = [header, ...body]
  const texts = [headerText, ...rowTexts]
  // Replacing each row within its own range leaves everything between them untouched, including
  // the blank lines that readGrid skipped.
  if (areAsRead(rows, body.length)) {
    return applySplices(
      source,
      old.map(({ start, end }, index) => ({ start, end, text: texts[index] ?? '' })),
    )
  }
  // Gaps belong to positions, not to rows: the first gap follows the header whichever row comes
  // next. With two old body rows and three new ones, the third has no gap of its own and gets the
  // detected line break.
  const separators = old.slice(1).map((row, index) => source.slice(old[index]?.end, row.start))
  const joined = texts.map((text, index) => (index === 0 ? '' : separators[index - 1] || lineBreak) + text).join('')
  return source.slice(0, header.start) + joined + source.slice(old.at(-1)?.end)
}

const delimitedControl = (type: string, delimiter: string): BlockControlDefinition => ({
  type,
  parse: (source) => {
    const grid = readGrid(source, delimiter)
    return 'error' in grid ? grid : modelOf(grid)
  },
  fields: fieldsOf,
  serialize: (model, source) => serialize(model, source, delimiter),
})

export const csvControl = delimitedControl('csv', ',')
export const tsvControl = delimitedControl('tsv', '\t')

/** Writes one cell; the rows are counted without the header. */
export function setDelimitedCell(
  source: string,
  delimiter: string,
  row: number,
  column: number,
  value: string,
): string {
  const grid = readGrid(source, delimiter)
  if ('error' in grid) return source
  // Goes through the whole model, so the writing rules are those of the editor. A row number
  // outside the body matches no row and changes no value.
  const model = modelOf(grid)
  const rows = rowsAt(model, 'rows').map((one, index) => (index === row ? { ...one, [`c${column}`]: value } : one))
  return serialize({ ...model, rows }, source, delimiter)
}
