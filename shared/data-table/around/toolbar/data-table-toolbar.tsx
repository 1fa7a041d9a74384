import { LazyToolbarControls, LazyToolbarTrail } from '@quendal/data-table/around/drill/lazy-parts'
import { ToolbarFacets } from '@quendal/data-table/around/tools/toolbar-facets'
import { useTable } from '@quendal/data-table/table/core/table-model'
import { useColumnManager } from '@quendal/data-table/table/layout/manager/use-column-manager'
import { Button } from '@quendal/design-system/control-button'
import { SearchField } from '@quendal/design-system/fields/field'

export function DataTableToolbar() {
  const { settings, query } = useTable()
  const manager = useColumnManager()
  const { toolbar, showToolbar = true } = settings
  if (!showToolbar) return null
  return (
    <div data-orvek-table-toolbar="" className="flex min-w-0 flex-wrap items-center gap-2 pb-2">
      {toolbar?.title && <h2 data-orvek-table-title="">{toolbar.title}</h2>}
      {toolbar?.search !== false && (
        <SearchField
          value={query.state.search}
          onChange={(event) => query.change({ search: event.currentTarget.value })}
          placeholder={toolbar?.searchPlaceholder ?? 'Search…'}
          aria-label={toolbar?.searchAriaLabel ?? 'Search table'}
        />
      )}
      <ToolbarFacets facets={toolbar?.facets ?? []} countState={toolbar?.facetCountState} />
      {settings.drill && <LazyToolbarTrail />}
      {settings.drill && <LazyToolbarControls />}
      {toolbar?.columns !== false && (
        <Button variant="quiet" onPointerEnter={manager.preload} onClick={manager.openManager}>
          Columns
        </Button>
      )}
      {manager.dialog}
      {toolbar?.actions}
    </div>
  )
}
