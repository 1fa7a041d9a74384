import type { TableBase } from '@quendal/data-table/model/table-base'
import { useTable } from '@quendal/data-table/model/table-model'
import { StaleReadNote } from './read-notes'

/** Whether anything was asked that rows the table hasn't seen could answer too. */
export function isPartAnswer<Row>({ settings, query, grouping, rows }: TableBase<Row>): boolean {
  const isGrouped = grouping.columnIds.length > 0
  // While the rest is read the groups themselves say "so far": this line would push them down, and soon up again.
  const isAsked = query.isFiltered || query.state.sort !== null || (isGrouped && !rows.isLoadingMore)
  // Of the rows that a source has found, only those that have come can be grouped.
  const leavesOut = query.answeredBy === 'client' || settings.query?.mode === 'controlled-append'
  return isAsked && leavesOut && !rows.coverage.complete && !rows.isPending && !rows.isSettling
}

/** What has to be known of the rows below: that they are old, or a part, or not in the view that was chosen. */
export function TableNotices() {
  const table = useTable()
  const { settings, rows, views } = table
  const { read, toolbar } = settings
  const { notice, scope } = rows.coverage
  // A toolbar of one row says it in a badge.
  const showsCoverage = !toolbar?.singleRow && isPartAnswer(table)
  return (
    <>
      {read?.status === 'error' && rows.loaded.length > 0 && (
        <StaleReadNote error={read.error} what={read.what ?? 'this list'} onRetry={read.onRetry} />
      )}
      {views.refusal && (
        <p role="alert" data-orvek-table-view-refusal="" className="wrap-anywhere pb-2 text-footnote text-warning-ink">
          {views.refusal}
        </p>
      )}
      {showsCoverage && (
        <p
          role="status"
          data-orvek-table-coverage=""
          data-orvek-table-coverage-scope={scope}
          className="pb-2 text-footnote text-muted-foreground"
        >
          {notice}
        </p>
      )}
    </>
  )
}
