/*
 * Packs a list of rows for an assistant: the data and words of the shown rows, with attributes
 * that tell how the list came to be. Both exported builders go through `listPayload` and differ
 * only in how a row takes its form, from the columns or from the spec.
 */
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import type { AgentCopyPayload } from '@quendal/design-system/copy-buttons'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import type { ListFacts, TableCopySpec } from './copy-spec'
import { formFromColumns, formFromSpec, type RowForm } from './row-payload'

function listDescription<Row>(spec: TableCopySpec<Row>, count: number, scope: ListFacts['scope']): string {
  const { label, listLabel } = spec
  // The count settles the wording: 1 gives "1 selected Contact." and 2 gives "2 selected Contact
  // rows." where no list label is set. The spec's `listDescription` is not used for a selection.
  if (scope === 'selected') return `${count} selected ${count === 1 ? label : (listLabel ?? `${label} rows`)}.`
  return spec.listDescription ?? `${listLabel ?? label} — current filtered/sorted view.`
}

/** What is shown, and what the table holds. */
export interface CopiedRows<Row> {
  readonly shown: readonly Row[]
  readonly all: readonly Row[]
}

function listPayload<Row>(
  spec: TableCopySpec<Row>,
  { shown, all }: CopiedRows<Row>,
  facts: ListFacts,
  formOf: (row: Row) => RowForm,
): AgentCopyPayload {
  const { label, listKind = 'table-view', location = label, listAttributes, listContext } = spec
  // An empty search drops out of the attributes below, and the match mode with it.
  const { search, searchMatchMode, anyOf, filterCount = 0, sort, scope = 'view' } = facts
  const forms = shown.map(formOf)
  return {
    kind: listKind,
    location,
    description: listDescription(spec, shown.length, scope),
    data: forms.map(({ data }) => data),
    summary: forms.map(({ summary }) => summary).join('\n---\n'),
    attributes: withoutUndefined({
      visible_count: shown.length,
      total_count: all.length,
      search: search || undefined,
      search_match: search ? searchMatchMode : undefined,
      any_of: anyOf || undefined,
      active_filters: filterCount,
      sort,
      scope,
      ...listAttributes?.(shown, all),
    }),
    ...(listContext && { context: listContext(shown, all) }),
  }
}

/**
 * The columns are used as given, so a caller first leaves out those without a value, as
 * `viewCopySettings` does through `copiedColumns`.
 */
export const listPayloadFromColumns = <Row>(
  spec: TableCopySpec<Row>,
  rows: CopiedRows<Row>,
  columns: readonly TableColumn<Row>[],
  facts: ListFacts = {},
) => listPayload(spec, rows, facts, (row) => formFromColumns(row, columns))

export const listPayloadFromSpec = <Row>(spec: TableCopySpec<Row>, rows: CopiedRows<Row>, facts: ListFacts = {}) =>
  listPayload(spec, rows, facts, (row) => formFromSpec(spec, row))
