/*
 * Puts together the toolbar above the rows from the table's settings and query. DataTableToolbar
 * decides whether there is one, and Toolbar works out the mode and whether the row has folded,
 * then places search, filters, tools and notices to match. LayeredFilters and the quick filters
 * write their choices into the table's query, and CoverageBadge reports from it how far the answer
 * reaches. All of them read the table through useTable, so they have to be drawn inside it.
 */
import { LazyToolbarTrail } from '@quendal/data-table/around/drill/lazy-parts'
import { isPartAnswer } from '@quendal/data-table/around/notices/table-notices'
import { ToolbarFacets } from '@quendal/data-table/around/tools/toolbar-facets'
import { useToolbarRowFold } from '@quendal/data-table/around/tools/use-toolbar-fold'
import { useTable } from '@quendal/data-table/model/table-model'
import { useColumnManager } from '@quendal/data-table/table/layout/manager/use-column-manager'
import { ControlBadge } from '@quendal/design-system/badge'
import { useIsMobile } from '@quendal/kit/media-query'
import { useMemo, useState } from 'react'
import { createPortal } from 'react-dom'
import { AdvancedFilters } from './advanced-filters'
import { layerFields } from './layer-fields'
import { PlacedTools } from './placed-tools'
import { TableToolbar } from './table-toolbar'
import { AnyOfField, ToolbarSearch } from './toolbar-search'
import { useToolbarViews } from './toolbar-views'
import { useToolbarRuns } from './use-toolbar-runs'

function LayeredFilters() {
  const { settings, query, columns, rows } = useTable()
  const { layeredFilters } = settings.toolbar ?? {}
  // As a yes or no it changes only when the first rows arrive or the last ones go. Going from 50
  // loaded rows to 100 does not work the fields out again, so the choices stay steady while more
  // rows come in.
  const hasRows = rows.loaded.length > 0
  // The memo compares this by identity, so settings that build the list anew on each draw have the
  // fields worked out each time.
  const given = layeredFilters?.fields
  // biome-ignore lint/correctness/useExhaustiveDependencies: the first rows say what a column holds.
  const fields = useMemo(() => layerFields(columns.all, rows.loaded, given), [columns.all, hasRows, given])
  // Comes after the hooks, which have to run on each draw whether or not the filters are set up.
  if (!layeredFilters) return null
  return (
    <AdvancedFilters
      fields={fields}
      rules={query.state.layeredFilters}
      maxRules={layeredFilters.maxRules}
      label={layeredFilters.label}
      onChange={(layers) => {
        // The table's own query takes the layers first, then the settings' handler hears of them,
        // if there is one.
        query.change({ layeredFilters: layers })
        layeredFilters.onChange?.(layers)
      }}
    />
  )
}

/** On a toolbar of one row, how much of the source was searched stands in a word. */
function CoverageBadge() {
  const table = useTable()
  // The badge is the short word on screen. The notice is the full sentence, given as a tooltip and
  // again as hidden text for screen readers.
  const { badge, notice, scope } = table.rows.coverage
  if (!table.settings.toolbar?.singleRow || !isPartAnswer(table)) return null
  return (
    <span
      role="status"
      title={notice}
      data-orvek-table-coverage=""
      data-orvek-table-coverage-scope={scope}
      className="shrink-0"
    >
      <ControlBadge>{badge}</ControlBadge>
      <span className="sr-only">: {notice}</span>
    </span>
  )
}

/**
 * The toolbar's quick filters. Where somebody else holds the table's state, a choice also leads to page 1, since it
 * changes which rows there are.
 */
function usePagedFacets() {
  const { settings, query } = useTable()
  const { facets = [] } = settings.toolbar ?? {}
  // Without a query in the settings, or with a local one, the facets go through untouched and keep
  // their identity.
  if (!settings.query || settings.query.mode === 'local') return facets
  return facets.map((facet) =>
    facet.type === 'button-group'
      ? {
          ...facet,
          // Wraps only the facet's handler: the page goes back to 1, then the facet gets its
          // value. Staying on page 7 could show nothing once a choice leaves only two pages.
          onChange(value: string) {
            query.change({ page: 1 })
            facet.onChange(value)
          },
        }
      : facet,
  )
}

/** What stands above the rows: the table's name, its search, its views and its tools. */
export function DataTableToolbar() {
  const { settings } = useTable()
  const { showToolbar = true, toolbar = {} } = settings
  // Toolbar is a component of its own so that none of its hooks run while the toolbar is hidden.
  return showToolbar ? <Toolbar {...{ toolbar }} /> : null
}

/**
 * Holds what the parts share: one column manager, one set of runs and one list of facets, so the
 * tools and the row agree on them.
 */
function Toolbar({ toolbar }: { toolbar: NonNullable<ReturnType<typeof useTable>['settings']['toolbar']> }) {
  const { settings } = useTable()
  const manager = useColumnManager()
  const runs = useToolbarRuns(toolbar)
  const views = useToolbarViews()
  const facets = usePagedFacets()
  const isPhone = useIsMobile()
  const { title, titleCount, leading, singleRow = false, overflow, portalInto, kept } = toolbar
  // A mode in the settings wins over the screen's size; otherwise a phone gets 'menu' and anything
  // wider 'inline'.
  const mode = overflow?.mode ?? (isPhone ? 'menu' : 'inline')
  const isPinned = singleRow && mode !== 'sheet'
  // State and not a ref, because the fold needs the element itself: when PlacedTools attaches it,
  // the toolbar draws again and the hook receives it.
  const [pinned, setPinned] = useState<HTMLDivElement | null>(null)
  const isFolded = useToolbarRowFold(pinned, isPinned)
  // Search is on unless it is exactly false, and a custom search shows even then.
  const hasSearch = toolbar.customSearch !== undefined || toolbar.search !== false

  // In 'sheet' mode neither the search nor the facets are drawn in the row, while PlacedTools
  // still gets the mode and the facets. A folded row gives up its search as well, but keeps the
  // facets.
  const drawn = (
    <>
      <TableToolbar
        title={title}
        count={titleCount}
        search={hasSearch && mode !== 'sheet' && !isFolded && <ToolbarSearch />}
        {...views}
        singleRow={singleRow || kept !== undefined}
        className="pb-2"
        actions={
          <>
            <CoverageBadge />
            <PlacedTools {...{ mode, isPinned, isFolded, manager, runs, facets }} pinnedRef={setPinned} />
          </>
        }
      >
        <LayeredFilters />
        <AnyOfField />
        {mode !== 'sheet' && <ToolbarFacets facets={facets} countState={toolbar.facetCountState} />}
        {settings.drill && <LazyToolbarTrail />}
      </TableToolbar>
      {leading && (
        <div data-orvek-table-toolbar-extras="" className="flex min-w-0 flex-wrap items-center gap-2 pb-2">
          {leading}
        </div>
      )}
      {runs.failure && (
        <p data-orvek-table-action-failure="" className="wrap-anywhere pb-2 text-destructive-ink text-footnote">
          {runs.failure}
        </p>
      )}
    </>
  )
  // The dialog stays outside the portal, so it is drawn at the table's place even where the
  // toolbar is sent elsewhere.
  return (
    <>
      {portalInto ? createPortal(drawn, portalInto) : drawn}
      {manager.dialog}
    </>
  )
}
