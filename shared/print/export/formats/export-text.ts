// Writes what is text in the end: plain text, Markdown, HTML, JSON, CSV and TSV.
import { delimitedCell } from '@quendal/kit/delimited-text'
import { escapeHtml } from '@quendal/kit/escape-html'
import { formatJson } from '@quendal/rich-content/json-text/format'
import { pointerStep, readPointer } from '../json-pointer'
import {
  type ExportArtifact,
  isTransferable,
  type TransferColumn,
  type TransferDraft,
  type TransferOmission,
  type TransferPayload,
} from '../payload'
import { TransferError } from '../transfer-error'
import type { TransferRow } from '../transfer-json'
import { artifactOf, type EngineOptions, MIME } from './export-format'

export type TextFormat = 'plain' | 'markdown' | 'html' | 'json' | 'compact-json' | 'csv' | 'tsv'

const FILES: Readonly<Record<TextFormat, readonly [mime: string, extension: string]>> = {
  plain: [MIME.text, 'txt'],
  markdown: [MIME.markdown, 'md'],
  html: [MIME.html, 'html'],
  json: [MIME.json, 'json'],
  'compact-json': [MIME.json, 'json'],
  csv: [MIME.csv, 'csv'],
  tsv: [MIME.tsv, 'tsv'],
}

type Rows = Extract<TransferPayload, { kind: 'rows' }>
type TextOptions = Pick<EngineOptions, 'filename' | 'spreadsheetSafe'>

/**
 * The workbook engine uses this as well, so a sheet has the same columns in the same order as the
 * CSV.
 */
export const writtenColumns = ({ columns }: Rows): readonly TransferColumn[] =>
  columns.filter((column) => column.visible && isTransferable(column))

/**
 * A missing or null value becomes an empty cell. Without the fallback, `textOfCell` would write a
 * word such as "undefined".
 */
const cellValue = (row: TransferRow, { path }: TransferColumn) => readPointer(row, path) ?? ''

function textOfCell(value: unknown): string {
  return typeof value === 'object' ? formatJson(value, { style: 'compact' }) : String(value)
}

/**
 * The pair `\r\n` is tried first, so a Windows line end gives one tag and not two. Callers escape
 * the text beforehand, as escaping afterwards would turn the tags themselves into visible text.
 */
const withLineTags = (html: string) => html.replaceAll(/\r\n|\r|\n/g, '<br>')

/** Opened from a disk, a page without it may show "â‚¬" for "€". */
const PAGE_START = '<!DOCTYPE html><meta charset="utf-8">'

/**
 * For HTML, the file's bytes begin with `PAGE_START`, while the artifact's `html` stays the bare
 * fragment.
 */
export function exportText(draft: TransferDraft, format: TextFormat, options: TextOptions = {}): ExportArtifact {
  const { payload } = draft
  // A copy, since `textsOf` appends to this list while it writes cells. The texts must therefore
  // be made before the artifact is put together, and the draft's own list stays as it was.
  const omissions = [...draft.omissions]
  const [mime, extension] = FILES[format]
  const texts = textsOf(payload, format, options, omissions)
  return artifactOf(draft, {
    format,
    ...texts,
    ...(texts.html !== undefined && { bytes: new TextEncoder().encode(PAGE_START + texts.html) }),
    filename: options.filename ?? `export.${extension}`,
    mime,
    omissions,
  })
}

interface Texts {
  readonly plainText: string
  readonly html?: string
}

function textsOf(
  payload: TransferPayload,
  format: TextFormat,
  { spreadsheetSafe = true }: TextOptions,
  omissions: TransferOmission[],
): Texts {
  // JSON comes before the branch for tables because it writes the row records themselves, not
  // cells of the written columns.
  if (format === 'json' || format === 'compact-json') {
    return { plainText: formatJson(contentOf(payload), { style: format === 'json' ? 'pretty' : 'compact' }) }
  }
  if (payload.kind === 'rows') {
    if (format === 'markdown') return { plainText: markdownTable(payload) }
    // Plain text, and the text that goes along with HTML, are tab-separated too, but only the two
    // sheet formats get the guard against formulas.
    const isSheet = format === 'csv' || format === 'tsv'
    const plainText = delimitedRows(payload, format === 'csv' ? ',' : '\t', isSheet && spreadsheetSafe, omissions)
    return { plainText, ...(format === 'html' && { html: htmlTable(payload) }) }
  }
  if (format === 'csv' || format === 'tsv') {
    throw new TransferError('unsupported-format', `${format.toUpperCase()} requires tabular data`)
  }
  const value = contentOf(payload)
  // Text is taken as it stands and other values as pretty JSON. In HTML, `<pre>` keeps the line
  // breaks, so no line tags are needed here.
  const plainText = 'text' in payload ? payload.text : formatJson(value, { style: 'pretty' })
  return { plainText, ...(format === 'html' && { html: `<pre>${escapeHtml(plainText)}</pre>` }) }
}

function contentOf(payload: TransferPayload) {
  if (payload.kind === 'rows') return payload.rows
  return 'text' in payload ? payload.text : payload.value
}

function markdownTable(table: Rows): string {
  const columns = writtenColumns(table)
  // The order matters. Backslashes are doubled before pipes are escaped: `a|b` becomes `a\|b`,
  // whereas the reverse order would give `a\\|b`, whose pipe ends the cell. Line tags come last so
  // that `escapeHtml` doesn't touch them, and they keep a cell of several lines within one table
  // row.
  const cell = (text: string) => withLineTags(escapeHtml(text).replaceAll('\\', '\\\\').replaceAll('|', '\\|'))
  const line = (cells: readonly string[]) => `| ${cells.join(' | ')} |`
  return [
    line(columns.map(({ label }) => cell(label))),
    line(columns.map(() => '---')),
    ...table.rows.map((row) => line(columns.map((column) => cell(textOfCell(cellValue(row, column)))))),
  ].join('\n')
}

function htmlTable(table: Rows): string {
  const columns = writtenColumns(table)
  const row = (tag: string, texts: readonly string[]) =>
    `<tr>${texts.map((text) => `<${tag}>${withLineTags(escapeHtml(text))}</${tag}>`).join('')}</tr>`
  const head = columns.map(({ label }) => label)
  const rows = table.rows.map((values) =>
    row(
      'td',
      columns.map((column) => textOfCell(cellValue(values, column))),
    ),
  )
  return `<table><thead>${row('th', head)}</thead><tbody>${rows.join('')}</tbody></table>`
}

function delimitedRows(table: Rows, delimiter: string, isGuarded: boolean, omissions: TransferOmission[]): string {
  const columns = writtenColumns(table)
  // `place` is a function so that the pointer is put together only for a cell that was in fact
  // escaped.
  function cell(value: unknown, place: () => string): string {
    const { text, escaped } = delimitedCell(textOfCell(value), {
      delimiter,
      // A number is no formula, whatever its sign.
      spreadsheetSafe: isGuarded && typeof value === 'string',
    })
    if (escaped) omissions.push({ path: place(), reason: 'escaped', count: 1 })
    return text
  }
  // Labels are strings, so they pass the same guard as the cells. A change is noted under the
  // column's id, where `a/b` gives `/columns/a~1b`.
  const head = columns.map(({ id, label }) => cell(label, () => `/columns${pointerStep(id)}`))
  // A column's path brings its own leading slash: row index 2 and the path `/total` give
  // `/rows/2/total`. A table without rows still gets its line of labels.
  const lines = table.rows.map((row, index) =>
    columns.map((column) => cell(cellValue(row, column), () => `/rows/${index}${column.path}`)).join(delimiter),
  )
  return [head.join(delimiter), ...lines].join('\n')
}
