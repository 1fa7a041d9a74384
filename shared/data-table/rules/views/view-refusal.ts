import type { ViewDocument } from './view-document'

const UNCHANGED = 'The current table was left unchanged.'

export const UNREADABLE_VIEW = `This saved view has an unsupported format. ${UNCHANGED}`

interface ViewedTable {
  hasColumn(id: string): boolean
  /** Whether the table's search can be narrowed to that kind of field. */
  hasScope(id: string): boolean
}

/** The columns that a view names, each once. */
function namedColumns({ query, columns, grouping }: ViewDocument): ReadonlySet<string> {
  const { columnFilters, sort, layeredFilters = [] } = query
  const grouped = grouping ? [grouping.columnId, ...(grouping.thenColumnIds ?? [])] : []
  return new Set([
    ...columns.order,
    ...columns.hidden,
    ...Object.keys(columnFilters),
    ...(sort ? [sort.id] : []),
    ...grouped.flatMap((id) => id || []),
    ...layeredFilters.map(({ field }) => field),
  ])
}

/** Why the table can't show the view; nothing when it can. A part of a view would be another one. */
export function viewRefusal(view: ViewDocument, table: ViewedTable): string | undefined {
  const { searchScope = 'all' } = view.query
  if (searchScope !== 'all' && !table.hasScope(searchScope)) {
    return `This saved view uses a search field that is no longer available. ${UNCHANGED}`
  }
  const missing = [...namedColumns(view)].filter((id) => !table.hasColumn(id))
  if (missing.length === 0) return undefined
  return `This saved view refers to unavailable columns: ${missing.join(', ')}. ${UNCHANGED}`
}

/** The columns that a view hides. One that it doesn't know, since it is newer, begins as it says itself. */
export const hiddenInView = (
  { order, hidden }: ViewDocument['columns'],
  defaults: { readonly order: readonly string[]; readonly hidden: ReadonlySet<string> },
): ReadonlySet<string> =>
  new Set([...hidden, ...defaults.order.filter((id) => !order.includes(id) && defaults.hidden.has(id))])
