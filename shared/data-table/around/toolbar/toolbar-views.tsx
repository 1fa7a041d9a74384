import { useReadSurroundings } from '@quendal/data-table/model/surroundings'
import { useTable } from '@quendal/data-table/model/table-model'
import { automaticAddressId } from '@quendal/data-table/rules/address/address-ids'
import type { ReactNode } from 'react'
import { createPortal } from 'react-dom'
import { TableViewTabs } from './table-view-tabs'

/** The saved views of the table, where they stand in its toolbar. */
export function useToolbarViews(): { readonly tabs?: ReactNode; readonly context?: ReactNode } {
  const { settings, addressId, views } = useTable()
  const { hostViewControl: HostControl, defaultViewLabel } = useReadSurroundings()
  const { viewTabsStore, viewUrlState, tableId, toolbar } = settings
  const place = toolbar?.tabsPortalInto
  const { snapshot, defaultSnapshot, apply } = views
  const control = { snapshot, defaultSnapshot, onApply: apply }

  const tabs = viewTabsStore ? (
    <TableViewTabs
      // Another table has other views, and another beginning.
      key={tableId}
      store={viewTabsStore}
      snapshot={snapshot}
      onApply={apply}
      urlId={addressId ?? viewUrlState?.id ?? (automaticAddressId(tableId ?? '') || undefined)}
      defaultLabel={defaultViewLabel}
    />
  ) : (
    HostControl && tableId && place && <HostControl {...control} tableId={tableId} presentation="tabs" />
  )
  if (tabs && place) {
    const placed = (
      <div data-orvek-table-toolbar-tabs="" data-orvek-table-tabs-placed="" className="min-w-0">
        {tabs}
      </div>
    )
    return { context: createPortal(placed, place) }
  }
  if (tabs) return { tabs }
  if (!HostControl || !tableId) return {}
  return {
    context: (
      <div data-orvek-table-view-control="" className="min-w-0">
        <HostControl {...control} tableId={tableId} />
      </div>
    ),
  }
}
