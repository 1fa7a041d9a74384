import { LazyToolbarControls } from '@quendal/data-table/around/drill/lazy-parts'
import { useTable } from '@quendal/data-table/model/table-model'
import { GroupLevelChooser } from '@quendal/data-table/table/groups/group-level-chooser'
import type { useColumnManager } from '@quendal/data-table/table/layout/manager/use-column-manager'
import { Button } from '@quendal/design-system/control-button'
import { PlusGlyph, RefreshCwGlyph, SlidersHorizontalGlyph, XGlyph } from '@quendal/icons/glyphs'
import { ToolbarActionButton } from './toolbar-action-button'
import type { useToolbarRuns } from './use-toolbar-runs'

const COLUMNS_HINT = 'Show, hide, or reorder columns'

export interface ToolbarToolsProps {
  manager: ReturnType<typeof useColumnManager>
  runs: ReturnType<typeof useToolbarRuns>
  /** Some of them stand on the toolbar already, as `KeptTools`. */
  hasKept?: boolean
}

const useOffersColumns = () => {
  const { settings, columns } = useTable()
  return settings.toolbar?.columns !== false && columns.all.length > 0
}

/** Whether there is anything to do, or a menu of tools would be empty. */
export function useHasTools(): boolean {
  const { settings, query, grouping } = useTable()
  const { refresh, add, actions, overflow } = settings.toolbar ?? {}
  const isGrouped = settings.grouping?.onColumnIdChange !== undefined || grouping.columnIds.length > 0
  const offersColumns = useOffersColumns()
  const tools = [
    query.isFiltered,
    settings.drill,
    isGrouped,
    offersColumns,
    refresh,
    add,
    actions,
    overflow?.sheetExtras,
  ]
  return tools.some(Boolean)
}

export function ToolbarTools({ manager, runs, hasKept = false }: ToolbarToolsProps) {
  const { settings, query } = useTable()
  const { toolbar = {}, drill, isLoading = false, grouping } = settings
  const { refresh, add, actions } = toolbar
  const kept = hasKept ? toolbar.kept : undefined
  const offersColumns = useOffersColumns() && !kept?.columns
  const isRefreshing = isLoading || runs.refresh.isRunning
  return (
    <>
      {query.isFiltered && (
        <ToolbarActionButton
          ariaLabel="Clear all filters"
          tooltip="Clear search and filters; keep columns and sort"
          onClick={query.clearFilters}
        >
          <XGlyph />
        </ToolbarActionButton>
      )}
      {drill ? <LazyToolbarControls /> : (grouping?.menuPortalInto || !kept?.group) && <GroupLevelChooser />}
      {offersColumns && (
        <ToolbarActionButton
          ariaLabel="Columns"
          tooltip={COLUMNS_HINT}
          onClick={manager.openManager}
          onApproach={manager.preload}
        >
          <SlidersHorizontalGlyph />
        </ToolbarActionButton>
      )}
      {refresh && (
        <ToolbarActionButton
          ariaLabel={refresh.label ?? 'Refresh'}
          tooltip={isRefreshing ? 'Refreshing table data' : (refresh.label ?? 'Refresh')}
          busy={isRefreshing}
          onClick={runs.refresh.run}
        >
          <RefreshCwGlyph />
        </ToolbarActionButton>
      )}
      {add && (
        <ToolbarActionButton
          ariaLabel="Add"
          tooltip={add.disabled ? (add.disabledReason ?? 'Add unavailable') : 'Add'}
          disabled={add.disabled}
          busy={runs.add.isRunning}
          onClick={runs.add.run}
        >
          <PlusGlyph />
        </ToolbarActionButton>
      )}
      {actions}
    </>
  )
}

/** Stays on the toolbar where the others fold into a menu. */
export function KeptTools({ manager }: Pick<ToolbarToolsProps, 'manager'>) {
  const { settings } = useTable()
  const { kept } = settings.toolbar ?? {}
  const offersColumns = useOffersColumns()
  if (!kept) return null
  return (
    <div data-orvek-table-toolbar-kept="" className="flex min-w-0 items-center gap-1">
      {kept.before}
      {kept.group && !settings.drill && !settings.grouping?.menuPortalInto && <GroupLevelChooser />}
      {kept.columns && offersColumns && (
        <Button
          variant="quiet"
          data-orvek-table-columns-kept=""
          title={COLUMNS_HINT}
          onPointerEnter={manager.preload}
          onClick={manager.openManager}
        >
          Columns
        </Button>
      )}
      {kept.after}
    </div>
  )
}
