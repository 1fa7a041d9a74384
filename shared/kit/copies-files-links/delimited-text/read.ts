import { unguardFormula } from './formulas'
import { detectLineBreak, type QuoteError, scanDelimited } from './scan'

type DelimitedValue = string | number | boolean | Date | null

/** A row by the names of its columns. What stands beyond them is in the list `__parsed_extra`. */
type DelimitedRecord = Record<string, DelimitedValue | DelimitedValue[]>

type DelimitedError =
  | QuoteError
  | { readonly type: 'Delimiter'; readonly code: 'UndetectableDelimiter'; readonly message: string }
  | {
      readonly type: 'FieldMismatch'
      readonly code: 'TooManyFields' | 'TooFewFields'
      readonly message: string
      readonly row: number
    }

export interface DelimitedParseResult<Row> {
  readonly data: Row[]
  readonly errors: DelimitedError[]
  readonly meta: { readonly delimiter: string; readonly linebreak: string; readonly fields?: string[] }
}

interface DelimitedReadOptions {
  /** Found out from the first rows unless it is given. */
  readonly delimiter?: string
  /** The first row names the columns, and the others become records. */
  readonly header?: boolean
  readonly transformHeader?: (name: string, index: number) => string
  /** Turns cells into booleans, numbers, dates and null. */
  readonly dynamicTyping?: boolean
  /** Drops rows of one empty field; when greedy, all rows whose fields are blank. */
  readonly skipEmptyLines?: boolean | 'greedy'
  readonly strayQuotes?: 'quoted' | 'literal'
  /** Takes away the apostrophe that the writer puts before formulas; true unless it is given. */
  readonly unguardFormulas?: boolean
}

const DELIMITERS = [',', '\t', '|', ';', '\x1E', '\x1F']
const ROWS_TO_JUDGE = 10
const FEWEST_FIELDS = 1.99

const isDropped = (row: readonly string[], skip: DelimitedReadOptions['skipEmptyLines']): boolean =>
  skip === 'greedy' ? row.join('').trim() === '' : Boolean(skip) && row.length === 1 && row[0] === ''

/** The delimiter that cuts the first rows most evenly into the most fields. */
function detectDelimiter(text: string, lineBreak: string, options: DelimitedReadOptions): string | undefined {
  let best: { delimiter?: string; unevenness: number; average: number } = {
    unevenness: Number.POSITIVE_INFINITY,
    average: FEWEST_FIELDS,
  }
  for (const delimiter of DELIMITERS) {
    const { strayQuotes, skipEmptyLines } = options
    const { rows } = scanDelimited(text, { delimiter, lineBreak, strayQuotes, mostRows: ROWS_TO_JUDGE })
    const counts = rows
      .map(({ fields }) => fields.map(({ value }) => value))
      .filter((row) => !isDropped(row, skipEmptyLines))
      .map((row) => row.length)
    const unevenness = counts.reduce((sum, count, index) => sum + Math.abs(count - (counts[index - 1] ?? count)), 0)
    const average = counts.reduce((sum, count) => sum + count, 0) / counts.length
    if (unevenness <= best.unevenness && average > best.average) best = { delimiter, unevenness, average }
  }
  return best.delimiter
}

const NUMBER = /^\s*-?(?:\d+\.?|\d*\.\d+)(?:e[+-]?\d+)?\s*$/i
const DATE_TIME = /^\d{4}-\d\d-\d\dT\d\d:\d\d(?::\d\d(?:\.\d+)?)?(?:Z|[+-]\d\d:\d\d)$/
const NUMBER_LIMIT = 2 ** 53

function typed(cell: string): DelimitedValue {
  if (cell === '') return null
  if (cell === 'true' || cell === 'TRUE') return true
  if (cell === 'false' || cell === 'FALSE') return false
  if (NUMBER.test(cell)) return Math.abs(Number(cell)) < NUMBER_LIMIT ? Number(cell) : cell
  const date = DATE_TIME.test(cell) ? new Date(cell) : undefined
  return date && !Number.isNaN(date.getTime()) ? date : cell
}

function columnNames(header: readonly string[], { transformHeader }: DelimitedReadOptions): string[] {
  const seen = new Map<string, number>()
  return header.map((text, index) => {
    const name = transformHeader?.(text, index) ?? text
    const count = seen.get(name) ?? 0
    seen.set(name, count + 1)
    return count === 0 ? name : `${name}_${count}`
  })
}

/** Reads any text, and says in `errors` what was wrong with it. */
export function parseDelimited(
  text: string,
  options: DelimitedReadOptions & { readonly header: true },
): DelimitedParseResult<DelimitedRecord>
export function parseDelimited(
  text: string,
  options?: DelimitedReadOptions & { readonly header?: false; readonly dynamicTyping?: false },
): DelimitedParseResult<string[]>
export function parseDelimited(
  text: string,
  options: DelimitedReadOptions & { readonly header?: false },
): DelimitedParseResult<DelimitedValue[]>
export function parseDelimited(
  text: string,
  options: DelimitedReadOptions = {},
): DelimitedParseResult<DelimitedRecord | DelimitedValue[]> {
  const { skipEmptyLines, strayQuotes, dynamicTyping = false, unguardFormulas = true } = options
  const linebreak = detectLineBreak(text)
  const found = options.delimiter || detectDelimiter(text, linebreak, options)
  const delimiter = found ?? ','
  const scanned = scanDelimited(text, { delimiter, lineBreak: linebreak, strayQuotes })
  const errors: DelimitedError[] = [...scanned.errors]
  if (found === undefined) {
    const message = "Unable to auto-detect delimiting character; defaulted to ','"
    errors.push({ type: 'Delimiter', code: 'UndetectableDelimiter', message })
  }
  const rows = scanned.rows
    .map(({ fields }) => fields.map(({ value }) => (unguardFormulas ? unguardFormula(value) : value)))
    .filter((row) => !isDropped(row, skipEmptyLines))
  const valuesOf = (row: readonly string[]): DelimitedValue[] => (dynamicTyping ? row.map(typed) : [...row])
  if (!options.header) return { data: rows.map(valuesOf), errors, meta: { delimiter, linebreak } }

  const [header = [], ...body] = rows
  const names = columnNames(header, options)
  const data = body.map((cells, row): DelimitedRecord => {
    if (cells.length !== names.length) {
      const [code, many] =
        cells.length > names.length ? (['TooManyFields', 'many'] as const) : (['TooFewFields', 'few'] as const)
      const message = `Too ${many} fields: expected ${names.length} fields but parsed ${cells.length}`
      errors.push({ type: 'FieldMismatch', code, message, row })
    }
    const values = valuesOf(cells)
    const named = names.slice(0, values.length).map((name, index) => [name, values[index] ?? null] as const)
    const extra = values.slice(names.length)
    return Object.fromEntries<DelimitedValue | DelimitedValue[]>(
      extra.length > 0 ? [...named, ['__parsed_extra', extra]] : named,
    )
  })
  return { data, errors, meta: { delimiter, linebreak, fields: names } }
}
