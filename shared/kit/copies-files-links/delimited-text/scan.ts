export interface DelimitedField {
  /** Where the field stands in the text, with its quotes. */
  readonly start: number
  readonly end: number
  /** What it says, without its quotes. */
  readonly value: string
}

interface DelimitedRow {
  readonly start: number
  /** The place before the row's line break. */
  readonly end: number
  readonly fields: readonly DelimitedField[]
}

export interface QuoteError {
  readonly type: 'Quotes'
  readonly code: 'InvalidQuotes' | 'MissingQuotes'
  readonly message: string
  readonly row: number
}

export interface ScanOptions {
  readonly delimiter: string
  readonly lineBreak: string
  /** A field with a quote that doesn't belong in it stays quoted, or is read as it stands. */
  readonly strayQuotes?: 'quoted' | 'literal'
  readonly mostRows?: number
}

const QUOTE = '"'
const BYTE_ORDER_MARK = '\uFEFF'

/** The line break that the text uses outside of its quotes. */
export function detectLineBreak(text: string): '\n' | '\r\n' | '\r' {
  const unquoted = text.replace(/"[^"]*"/g, '""')
  const carriageReturn = unquoted.indexOf('\r')
  const lineFeed = unquoted.indexOf('\n')
  if (carriageReturn === -1) return '\n'
  if (unquoted.indexOf('\r\n') === carriageReturn) return '\r\n'
  return lineFeed === -1 || carriageReturn < lineFeed ? '\r' : '\n'
}

/** Finds the next place of a short text, and looks for it again only when that place has been passed. */
function finder(text: string, wanted: string) {
  let found = -1
  return (from: number) => {
    if (found < from) {
      const next = text.indexOf(wanted, from)
      found = next === -1 ? text.length : next
    }
    return found
  }
}

/** The rows with the place of each field. A text that ends in a line break has a last row of one empty field. */
export function scanDelimited(text: string, options: ScanOptions): { rows: DelimitedRow[]; errors: QuoteError[] } {
  const { delimiter, lineBreak, strayQuotes = 'quoted', mostRows = Number.POSITIVE_INFINITY } = options
  const rows: DelimitedRow[] = []
  const errors: QuoteError[] = []
  const nextDelimiter = finder(text, delimiter)
  const nextBreak = finder(text, lineBreak)

  const plainField = (start: number): DelimitedField => {
    const end = Math.min(nextDelimiter(start), nextBreak(start))
    return { start, end, value: text.slice(start, end) }
  }
  const quotedField = (start: number): DelimitedField | undefined => {
    const fieldTo = (end: number, close = end) => ({
      start,
      end,
      value: text.slice(start + 1, close).replaceAll('""', QUOTE),
    })
    const fail = (code: QuoteError['code'], message: string) =>
      errors.push({ type: 'Quotes', code, message, row: rows.length })
    let hasStrayQuote = false
    let quote = text.indexOf(QUOTE, start + 1)
    while (quote !== -1) {
      const after = quote + 1
      if (text[after] === QUOTE) quote = text.indexOf(QUOTE, after + 1)
      else if (after === text.length || text.startsWith(delimiter, after) || text.startsWith(lineBreak, after)) {
        return fieldTo(after, quote)
      } else {
        hasStrayQuote = true
        fail('InvalidQuotes', 'Trailing quote on quoted field is malformed')
        if (strayQuotes === 'literal') return undefined
        quote = text.indexOf(QUOTE, after)
      }
    }
    if (!hasStrayQuote) fail('MissingQuotes', 'Quoted field unterminated')
    return strayQuotes === 'literal' ? undefined : fieldTo(text.length)
  }

  let at = text.startsWith(BYTE_ORDER_MARK) ? 1 : 0
  let start = at
  let fields: DelimitedField[] = []
  if (at === text.length) return { rows, errors }
  while (rows.length < mostRows) {
    const field = (text[at] === QUOTE ? quotedField(at) : undefined) ?? plainField(at)
    fields.push(field)
    at = field.end
    if (at < text.length && text.startsWith(delimiter, at)) {
      at += delimiter.length
      continue
    }
    rows.push({ start, end: at, fields })
    if (at === text.length) break
    at += lineBreak.length
    start = at
    fields = []
  }
  return { rows, errors }
}
