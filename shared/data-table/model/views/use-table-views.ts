/*
 * Puts a saved view onto a table, either on a caller's request or because the address names one.
 * Both ways go through `take`, which reads the view, checks it against the table's columns and
 * search scopes, and applies it only if nothing is refused. `applyView` then spreads it over
 * query, columns, grouping, style and the host's own filters. A request throws on refusal and
 * writes the address; a view from the address only records the refusal.
 */
import type { TableBase } from '@quendal/data-table/model/table-base'
import { inOneHistoryStep } from '@quendal/data-table/rules/address/page-address'
import { completeOrder } from '@quendal/data-table/rules/columns/arrangement'
import { isDrillState } from '@quendal/data-table/rules/drill/drill-config'
import { isDrillQuestion } from '@quendal/data-table/rules/drill/is-drill-question'
import { searchScopes } from '@quendal/data-table/rules/search/search-fields'
import { readSavedView, type ViewDocument } from '@quendal/data-table/rules/views/view-document'
import { hiddenInView, UNREADABLE_VIEW, viewRefusal } from '@quendal/data-table/rules/views/view-refusal'
import { stableJson } from '@quendal/kit/stable-json'
import { useState } from 'react'
import { useViewAddress } from './use-view-address'
import { drillQuestionOf, useViewSnapshots, type ViewSnapshots } from './use-view-snapshots'

export interface TableViews extends ViewSnapshots {
  /** Throws when the table refuses the view, and then nothing of it has changed. */
  apply(view: ViewDocument): void
  /** Why the last view was refused. */
  readonly refusal?: string
}

/**
 * `searchScopes: true` yields an empty list here, since it brings no scopes of the host's own.
 */
const hostScopes = <Row>({ toolbar }: TableBase<Row>['settings']) =>
  Array.isArray(toolbar?.searchScopes) ? toolbar.searchScopes : []

/**
 * Changes nothing itself, so it can run before any part of the view is applied.
 */
function refusalOf<Row>({ settings, rows, columns }: TableBase<Row>, view: ViewDocument): string | undefined {
  const { toolbar } = settings
  const known = new Set(columns.whole.order)
  return viewRefusal(view, {
    hasColumn: (id) => known.has(id),
    hasScope: (id) =>
      Boolean(toolbar?.searchScopes) &&
      searchScopes(rows.loaded, columns.all, toolbar?.searchRoles, hostScopes(settings)).some(
        (scope) => scope.id === id,
      ),
  })
}

function applyQuery<Row>({ settings, query }: TableBase<Row>, view: ViewDocument['query'], page: number) {
  // Parts that the view leaves out are still passed on, as "contains", undefined or an empty list.
  // Without that, the scope or layers in force before would outlive the switch.
  const { searchMatchMode = 'contains', searchScope, layeredFilters = [], ...asked } = view
  query.change({ ...asked, searchMatchMode, searchScope, layeredFilters, page })
  // Whoever answers the questions may also hold the texts.
  if (settings.query?.mode !== 'controlled') return
  settings.toolbar?.onSearchChange?.(view.search)
  settings.toolbar?.anyOf?.onChange?.(view.anyOf)
}

function applyGrouping<Row>({ settings, grouping }: TableBase<Row>, view: ViewDocument['grouping']) {
  const own = settings.grouping
  if (!own) return
  // A view without grouping ungroups the table: `columnId` becomes null and both lists become
  // empty.
  const { columnId = null, thenColumnIds = [], collapsed = [], showColumn = false } = view ?? {}
  own.onThenColumnIdsChange?.(thenColumnIds)
  // With `own.columnId` undefined and a view that says null, both sides are null and the host
  // isn't called.
  if (columnId !== (own.columnId ?? null)) own.onColumnIdChange?.(columnId)
  grouping.setCollapsed(new Set(collapsed))
  if (showColumn !== grouping.showsColumn) grouping.setShowsColumn(showColumn)
}

function applyCustom<Row>({ settings }: TableBase<Row>, custom: ViewDocument['custom']) {
  const { viewFilters, drill } = settings
  const { drill: question, ...own } = custom ?? {}
  // Defaults return only when the view has no `custom` at all. If it holds nothing but a drill
  // question, `own` is `{}` and that is applied instead.
  viewFilters?.apply(custom ? own : (viewFilters.defaultValue ?? {}))
  // Compared as text, so an equal question in a new object doesn't count as a change.
  const isNew = stableJson(question) !== stableJson(drillQuestionOf(settings))
  if (drill && isDrillState(drill) && isDrillQuestion(question) && isNew) {
    drill.onQuestionChange(question, { view: true })
  }
}

/** Whether the view in the address also says what was asked. Else that has keys of its own there. */
const viewHoldsQuery = <Row>({ addressId, settings }: TableBase<Row>) =>
  addressId === undefined && settings.viewUrlState?.holdsQuery !== false

/** Everything of the view, but for the query where the address brings that itself. */
function applyView<Row>(table: TableBase<Row>, view: ViewDocument, { keepsQuery }: { keepsQuery: boolean }) {
  const { columns, settings, query } = table
  // A requested view starts on page 1. One from the address keeps the current page, or leaves the
  // query alone where the address has separate keys for it.
  if (!keepsQuery) applyQuery(table, view.query, 1)
  else if (viewHoldsQuery(table)) applyQuery(table, view.query, query.state.page)
  const { order, kept = [], widths = {} } = view.columns
  const known = new Set(columns.whole.order)
  // Kept columns and widths of unknown ids are dropped: `{ a: 120, gone: 80 }` leaves only `a`
  // when the table has no `gone`.
  columns.arrange({
    order: completeOrder(order, columns.whole.order),
    hidden: hiddenInView(view.columns, columns.whole.defaults),
    kept: new Set(kept.filter((id) => known.has(id))),
    widths: new Map(Object.entries(widths).filter(([id]) => known.has(id))),
  })
  applyGrouping(table, view.grouping)
  settings.tableStyle?.onChange?.(view.style ?? { version: 1 })
  applyCustom(table, view.custom)
}

/** The table's arrangement: as it is, as it began, and as a saved view would have it. */
export function useTableViews<Row>(table: TableBase<Row>): TableViews {
  const { settings, addressId } = table
  const snapshots = useViewSnapshots(table)
  const [refusal, setRefusal] = useState<string>()

  /** True when the table took the view. */
  const take = (given: unknown, apply: (view: ViewDocument) => void): string | undefined => {
    const view = readSavedView(given)
    const refused = view ? refusalOf(table, view) : UNREADABLE_VIEW
    // Also runs on success, where undefined clears the refusal of an earlier view.
    setRefusal(refused)
    if (view && !refused) apply(view)
    return refused
  }
  const address = useViewAddress({
    ...snapshots,
    id: addressId ?? settings.viewUrlState?.id,
    holdsQuery: viewHoldsQuery(table),
    isReady: table.columns.all.length > 0,
    // The refusal is dropped here rather than thrown; it still reaches the caller through
    // `refusal`.
    apply: (given) => void take(given, (view) => applyView(table, view, { keepsQuery: true })),
  })
  return {
    ...snapshots,
    refusal,
    apply(given) {
      const refused = take(given, (view) =>
        inOneHistoryStep(() => {
          // Comes before the first change, and `write` after the last; both lie inside `take`, so
          // a refused view touches neither.
          address.keepBefore()
          settings.viewFilters?.beforeApply?.()
          applyView(table, view, { keepsQuery: false })
          address.write(view)
        }),
      )
      if (refused) throw new Error(refused)
    },
  }
}
