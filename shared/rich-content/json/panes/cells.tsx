import { isExactNumber, jsonTextOf } from '../../source/json-text/format'
import { JSON_TOKEN_COLORS } from '../viewer/colours'
import { cutText } from './cut-text'

/** A page with more of them in each row would stand still. */
export const COLUMNS_DRAWN = 200

export const LeftOutColumns = ({ columns }: { columns: readonly string[] }) =>
  columns.length > COLUMNS_DRAWN && (
    <p className="px-3 py-1 text-footnote text-muted-foreground">{`First ${COLUMNS_DRAWN} columns shown`}</p>
  )

export const isNested = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !isExactNumber(value)

/** What a cell is searched for and sorted by. */
export function cellText(value: unknown): string {
  if (value === null || value === undefined) return ''
  return typeof value === 'string' ? value : jsonTextOf(value)
}

/** A whole number too long for the engine sorts as its digits; of any other the engine's own value is near enough. */
export function sortableCell(value: unknown): unknown {
  if (isExactNumber(value)) return /^\d+$/.test(value.rawJSON) ? value.rawJSON : Number(value.rawJSON)
  return isNested(value) ? cellText(value) : value
}

export function RecordCellValue({ value }: { value: unknown }) {
  if (value === null || value === undefined) return <span className="text-muted-foreground">null</span>
  if (typeof value === 'string') return <span style={{ color: JSON_TOKEN_COLORS.string }}>{cutText(value)}</span>
  const text = cutText(jsonTextOf(value))
  if (isNested(value)) return <span className="text-muted-foreground">{text}</span>
  return <span style={{ color: JSON_TOKEN_COLORS.literal }}>{text}</span>
}
