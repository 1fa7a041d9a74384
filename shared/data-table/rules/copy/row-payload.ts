/*
 * Turns one row into what an assistant gets. A form first pairs the row's data with its words,
 * made either from the columns or from the spec; `rowPayload` then wraps it with a kind, location
 * and description, which come from the spec or its fallbacks in both cases. The list payload uses
 * the same two form makers.
 */
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import type { AgentCopyPayload } from '@quendal/design-system/copy-buttons'
import { copiedRecord } from './copied-values'
import { agentRowData, humanRowText, type TableCopySpec } from './copy-spec'
import { rowSummaryLines } from './row-texts'

/** A row as an assistant gets it, in data and in words. */
export interface RowForm {
  readonly data: unknown
  readonly summary: string
}

export function formFromColumns<Row>(row: Row, columns: readonly TableColumn<Row>[]): RowForm {
  // The summary is read from this finished record, so both show the same choice words and moment
  // texts.
  const data = copiedRecord(row, columns)
  return { data, summary: rowSummaryLines(data, columns) }
}

export const formFromSpec = <Row>(spec: TableCopySpec<Row>, row: Row): RowForm => ({
  data: agentRowData(spec, row),
  summary: humanRowText(spec, row),
})

function rowPayload<Row>(spec: TableCopySpec<Row>, row: Row, form: RowForm): AgentCopyPayload {
  const { label, rowKind = 'table-row', location = label, rowDescription, rowAttributes } = spec
  return {
    kind: rowKind,
    location,
    description: rowDescription ?? `One ${label} row.`,
    ...form,
    ...(rowAttributes && { attributes: rowAttributes(row) }),
  }
}

export const rowPayloadFromColumns = <Row>(spec: TableCopySpec<Row>, row: Row, columns: readonly TableColumn<Row>[]) =>
  rowPayload(spec, row, formFromColumns(row, columns))

export const rowPayloadFromSpec = <Row>(spec: TableCopySpec<Row>, row: Row) =>
  rowPayload(spec, row, formFromSpec(spec, row))
