/*
 * Turns the live state of a table into two plain records of one shape: the arrangement now, and
 * the one it began with. Query, columns, grouping, style and the host's own filters flow from the
 * table into each. Both are memoised, so a drawing that changes none of their inputs gives the
 * same objects again. Optional parts are written only where they say something, which lets the two
 * be compared as a whole.
 */
import { firstQueryState } from '@quendal/data-table/model/rows/use-table-query'
import type { TableBase } from '@quendal/data-table/model/table-base'
import { isDrillState } from '@quendal/data-table/rules/drill/drill-config'
import { VIEW_KIND, type ViewDocument, type ViewGrouping } from '@quendal/data-table/rules/views/view-document'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import { useMemo, useState } from 'react'

/** What people ask of a drilled table; nothing for any other. */
export const drillQuestionOf = <Row>({ drill }: TableBase<Row>['settings']) =>
  drill && isDrillState(drill) ? drill.question : undefined

/**
 * With neither filters nor a drill, `custom` is undefined in both records, not an empty object in
 * one of them.
 */
const unlessEmpty = <Part extends object>(part: Part) => (Object.keys(part).length > 0 ? part : undefined)

function useGroupingOfView<Row>({ settings, grouping }: TableBase<Row>): ViewGrouping | undefined {
  // Grouping that is offered but not in use still gives a record, with `columnId` null. Only a
  // table without the setting gives undefined.
  const { columnId = null, thenColumnIds } = settings.grouping ?? {}
  const { collapsed, showsColumn } = grouping
  const isOffered = settings.grouping !== undefined
  return useMemo(
    () =>
      isOffered
        ? {
            columnId,
            collapsed: [...collapsed],
            ...(thenColumnIds?.length && { thenColumnIds }),
            ...(showsColumn && { showColumn: true }),
          }
        : undefined,
    [isOffered, columnId, thenColumnIds, collapsed, showsColumn],
  )
}

export interface ViewSnapshots {
  /** The table as it is now. */
  readonly snapshot: ViewDocument
  /** As it began, without any question. */
  readonly defaultSnapshot: ViewDocument
}

/** The arrangement of the whole table as one record. */
export function useViewSnapshots<Row>(table: TableBase<Row>): ViewSnapshots {
  const { settings, query, columns } = table
  const { tableStyle, viewFilters, pageSize, defaultSort } = settings
  const { widths, kept, whole } = columns
  const { order, hidden, defaults } = whole
  const grouping = useGroupingOfView(table)
  // Style belongs to the view only where the host listens for its changes.
  const style = tableStyle?.onChange && tableStyle.style
  // Both records get the present question, so a drill alone doesn't set them apart.
  const question = drillQuestionOf(settings)
  // Read at the first drawing and never set again: later changes of grouping or style then differ
  // from the default.
  const [first] = useState({ grouping, style })
  // The page is dropped, so turning pages makes no other view. The other three are taken out to be
  // added back only when they differ from "contains", "all" and an empty list.
  const { page: _page, searchMatchMode, searchScope, layeredFilters, ...asked } = query.state

  // biome-ignore lint/correctness/useExhaustiveDependencies: all that was asked lies in the query's state.
  const snapshot = useMemo(
    (): ViewDocument =>
      withoutUndefined({
        __kind: VIEW_KIND,
        version: 1,
        query: {
          ...asked,
          ...(searchMatchMode !== 'contains' && { searchMatchMode }),
          ...(searchScope && searchScope !== 'all' && { searchScope }),
          ...(layeredFilters.length > 0 && { layeredFilters }),
        },
        columns: {
          order,
          hidden: [...hidden],
          ...(widths.size > 0 && { widths: Object.fromEntries(widths) }),
          ...(kept.size > 0 && { kept: [...kept] }),
        },
        grouping,
        style,
        custom: unlessEmpty({ ...viewFilters?.value, ...(question && { drill: question }) }),
      }) as unknown as ViewDocument,
    [query.state, order, hidden, widths, kept, grouping, style, viewFilters?.value, question],
  )
  const defaultSnapshot = useMemo((): ViewDocument => {
    // Of the first query only page size and sort are used. Search and filters are written as empty
    // below, even if a table begins with some.
    const { search: _search, columnFilters: _filters, ...begun } = firstQueryState({ pageSize, defaultSort })
    return withoutUndefined({
      __kind: VIEW_KIND,
      version: 1,
      query: { pageSize: begun.pageSize, search: '', anyOf: '', columnFilters: {}, sort: begun.sort },
      columns: { order: defaults.order, hidden: [...defaults.hidden] },
      ...first,
      custom: unlessEmpty({ ...viewFilters?.defaultValue, ...(question && { drill: question }) }),
    }) as unknown as ViewDocument
  }, [pageSize, defaultSort, defaults, first, viewFilters?.defaultValue, question])
  return { snapshot, defaultSnapshot }
}
