// What a table hands to the page's copy controls. The rows are read when somebody copies, not when this is drawn.

import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId, columnLabel } from '@quendal/data-table/rules/columns/read-column'
import type { CopyControlsSettings } from '@quendal/design-system/copy-buttons'
import { copiedColumns, copiedRecord } from './copied-values'
import { agentRowData, humanRowText, type ListFacts, type TableCopySpec } from './copy-spec'
import { copySubsetVariant } from './copy-subset'
import { type CopiedRows, listPayloadFromColumns, listPayloadFromSpec } from './list-payload'
import { rowPayloadFromColumns, rowPayloadFromSpec } from './row-payload'
import { listText, rowSummaryLines } from './row-texts'

/** The spec of a table whose host gave none. */
export const defaultCopySpec = <Row>(
  columns: () => readonly TableColumn<Row>[],
  label = 'row',
): TableCopySpec<Row> => ({
  label,
  humanRow: (row) => rowSummaryLines(copiedRecord(row, columns()), columns()),
  agentRow: (row) => copiedRecord(row, columns()),
})

type RowCopyPayload = Pick<
  CopyControlsSettings,
  'sourceId' | 'label' | 'references' | 'triggerVariant' | 'human' | 'json' | 'agent' | 'aiVariants'
> & { readonly data: () => unknown; readonly dataType: string }

/** With columns, the row is copied as they show it, as where the table itself made the settings. */
export function rowCopyPayload<Row>(
  spec: TableCopySpec<Row>,
  row: Row,
  sourceId: string,
  columns?: () => readonly TableColumn<Row>[],
): RowCopyPayload {
  const { label, triggerVariant, rowReferences, rowAiVariants } = spec
  const data = () => agentRowData(spec, row)
  const aiVariants = rowAiVariants?.(row)
  return {
    sourceId,
    label,
    ...(rowReferences && { references: () => rowReferences(row) }),
    ...(triggerVariant && { triggerVariant }),
    human: () => humanRowText(spec, row),
    json: data,
    data,
    dataType: label,
    agent: () => (columns ? rowPayloadFromColumns(spec, row, columns()) : rowPayloadFromSpec(spec, row)),
    ...(aiVariants && { aiVariants }),
  }
}

interface CopiedView<Row> extends CopiedRows<Row> {
  /** Those that nobody has hidden. */
  readonly columns: readonly TableColumn<Row>[]
  readonly facts: ListFacts
}

interface ViewCopyOptions<Row> {
  readonly spec: TableCopySpec<Row>
  /** The host gave no spec, so the columns say how rows are copied. */
  readonly isDefault: boolean
  readonly sourceId: string
  read(): CopiedView<Row>
}

/** For the "Copy or export" of the rows that are shown. */
export function viewCopySettings<Row>({ spec, isDefault, sourceId, read }: ViewCopyOptions<Row>): CopyControlsSettings {
  const { label, listLabel = `${label} view`, references, triggerVariant, aiVariants, aiCustom, listAgent } = spec
  const { shown, all } = read()
  const copied = () => copiedColumns(read().columns)
  return {
    size: 'toolbar',
    sourceId,
    label: listLabel,
    ...(references && { references: () => references(read().shown, read().all) }),
    ...(triggerVariant && { triggerVariant }),
    ...(!isDefault && {
      human: () => listText(spec, read().shown, read().columns, read().all),
      json: () => spec.listJson?.(read().shown, read().all) ?? read().shown.map((row) => agentRowData(spec, row)),
    }),
    agent() {
      const view = read()
      if (isDefault) return listPayloadFromColumns(spec, view, copied(), view.facts)
      return listAgent?.(view.shown, view.all) ?? listPayloadFromSpec(spec, view, view.facts)
    },
    aiVariants: [
      ...(aiVariants?.(shown, all) ?? []),
      copySubsetVariant(() => ({
        columns: copied(),
        rows: read().shown,
        label: listLabel,
        kind: spec.listKind,
        location: spec.location,
      })),
    ],
    ...(aiCustom !== undefined && { aiCustom }),
    export: {
      items: [],
      sheetRows: () => read().shown.map((row) => copiedRecord(row, copied())),
      sheetColumns: () =>
        copied().map((column) => ({
          id: columnId(column),
          label: columnLabel(column),
          ...(column.format && { format: column.format }),
        })),
      ...spec.export,
    },
  }
}
