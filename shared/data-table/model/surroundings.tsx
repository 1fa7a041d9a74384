import type { ViewDocument } from '@quendal/data-table/rules/views/view-document'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ComponentType, type ReactNode, use } from 'react'
import type { OrvekDataTableProps } from './settings/table-settings'

interface ViewControlProps {
  tableId: string
  snapshot: ViewDocument
  defaultSnapshot: ViewDocument
  onApply(view: ViewDocument): void
  /** Drawn in the place of the tabs. */
  presentation?: 'tabs'
  related?: ReactNode
}

/** What a page says of all tables in it. */
export interface TableSurroundings {
  /** For each property that a table leaves out. */
  readonly defaults?: Partial<OrvekDataTableProps<never>>
  /** Offers the saved views of tables that keep none in a store. */
  readonly hostViewControl?: ComponentType<ViewControlProps>
  /** The name of the tab that shows a table as it began. */
  readonly defaultViewLabel?: string
}

const NOTHING: TableSurroundings = {}

const AroundContext = sharedContext('quendal.data-table.surroundings', NOTHING)
const ReadContext = sharedContext('quendal.data-table.read-surroundings', NOTHING)
const InsideTableContext = sharedContext('quendal.data-table.inside-table', false)

/** Around the tables of a page. */
export const TableSurroundingsProvider = AroundContext.Provider

/** What the table around was told by its page. */
export const useReadSurroundings = (): TableSurroundings => use(ReadContext)

/** For a table itself. */
export const useTableSurroundings = () => ({ surroundings: use(AroundContext), isNested: use(InsideTableContext) })

/** Around what a table draws: a table in there is one of its parts, and what the page says is no longer meant for it. */
export function InsideTable({ surroundings, children }: { surroundings: TableSurroundings; children?: ReactNode }) {
  return (
    <InsideTableContext value>
      <AroundContext value={NOTHING}>
        <ReadContext value={surroundings}>{children}</ReadContext>
      </AroundContext>
    </InsideTableContext>
  )
}
