/*
 * Decides whether a table without records gives way to an empty state, and draws that state.
 * `isWhollyEmpty` is the test; `EmptyTable` turns the settings into either the front door card or
 * a plain section.
 */
import { isNarrowedByDrill } from '@quendal/data-table/around/drill/use-table-drill'
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import { bodyEmptyState } from '@quendal/data-table/table/rows/empty-body'
import { EmptySection } from '@quendal/design-system/empty-state'
import { ListFrontDoorCard } from '@quendal/design-system/table'

/** Whether the table says in place of itself that there is nothing in it yet. */
export function isWhollyEmpty<Row>(settings: OrvekDataTableProps<Row>): boolean {
  const { emptyState, query, data, isLoading, read } = settings
  const hasOwnFace = emptyState?.frontDoor !== undefined || emptyState?.row === true
  const isLocal = query === undefined || query.mode === 'local'
  // Missing `data` doesn't count as empty, as `undefined === 0` is false, and neither does a table
  // that a drill has narrowed.
  const isEmpty = data?.length === 0 && !isNarrowedByDrill(settings)
  return hasOwnFace && isLocal && isEmpty && !isLoading && read?.status === 'ready'
}

export function EmptyTable<Row>({ settings }: { settings: OrvekDataTableProps<Row> }) {
  const state = bodyEmptyState(settings)
  if (state.frontDoor) return <ListFrontDoorCard state={state} />
  return <EmptySection title={state.title} action={state.action} icon={state.icon} />
}
