import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import type { ReadProgress } from '@quendal/design-system/copy-buttons'

/** Whether the rows at hand are all that a drill could count. */
interface DrillSource {
  /** More pages follow. */
  readonly paged: boolean
  /** Of the source's rows, where it has more than these. */
  readonly total: number | null
  /** The most rows that the source looks at. */
  readonly cap: number | null
}

const NO_ROWS: readonly never[] = []

export const drilledRows = <Row>({ data, query }: OrvekDataTableProps<Row>): readonly Row[] =>
  (query?.mode === 'controlled-append' ? query.pagination.rows : data) ?? NO_ROWS

export function drillSourceOf<Row>(settings: OrvekDataTableProps<Row>): DrillSource {
  const { query, coverage, facets } = settings
  const count = drilledRows(settings).length
  const appended = query?.mode === 'controlled-append' ? query : undefined
  const sizes = [
    coverage?.total,
    coverage?.matched,
    facets?.totalRows,
    (appended ?? (query?.mode === 'controlled' ? query : undefined))?.sourceProcessing?.sourceTotal,
    appended?.pagination.totalItems,
  ]
  const total = Math.max(0, ...sizes.filter((size) => Number.isFinite(size)).map(Number))
  const { hasNextPage = false, totalItems = Number.POSITIVE_INFINITY } = appended?.pagination ?? {}
  return {
    paged: query?.mode === 'controlled' || (appended !== undefined && (hasNextPage || totalItems > count)),
    total: total > count ? total : null,
    cap: coverage?.cap ?? null,
  }
}

export interface DrilledRows<Row> {
  readonly rows: readonly Row[]
  /** Leaves the same of all rows, as they are read for a file. */
  narrow(all: readonly Row[]): readonly Row[]
  /** Ids of columns that say the same of each of them. */
  readonly hiddenColumns: Iterable<string>
  /** Why it gives no answer. */
  readonly refusal: string | null | undefined
}

/** The rows lie in the query where they come page after page. A drill that answers has had the last page. */
function withRows<Row>({ query, data }: OrvekDataTableProps<Row>, { rows, narrow, refusal }: DrilledRows<Row>) {
  if (query?.mode !== 'controlled-append') return data && { data: rows }
  const { pagination } = query
  const { readAll } = pagination
  const totalItems = refusal ? pagination.totalItems : rows.length
  const all = readAll && { readAll: async (progress: ReadProgress) => narrow(await readAll(progress)) }
  return { query: { ...query, pagination: { ...pagination, rows, totalItems, ...all } } }
}

/** The table's settings, narrowed to what the drill leaves. */
export function withDrilledRows<Row>(
  settings: OrvekDataTableProps<Row>,
  drilled: DrilledRows<Row>,
): OrvekDataTableProps<Row> {
  const { rows, hiddenColumns, refusal } = drilled
  const { coverage, columns } = settings
  const count = drilledRows(settings).length
  // What was told of the rows before means nothing for fewer of them.
  const isOutdated = !refusal && rows.length !== count && (coverage?.loaded == null || coverage.loaded === count)
  const hidden = new Set(hiddenColumns)
  return {
    ...settings,
    ...withRows(settings, drilled),
    coverage: isOutdated ? undefined : coverage,
    ...(hidden.size > 0 && {
      columns: columns.filter((column) => !hidden.has(columnId(column))),
      undrilledColumns: columns,
    }),
  }
}
