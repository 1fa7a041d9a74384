import { PortalContainerProvider, usePortalContainer } from '@quendal/design-system/layers/portal-container'
import type { RowDensity } from '@quendal/design-system/table/list-tokens'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use, useLayoutEffect, useState } from 'react'

/** The density of the table around; nothing outside a table. */
export const TableDensityContext = sharedContext<RowDensity | null>('quendal.data-table.density', null)

export const useTableDensity = (): RowDensity | null => use(TableDensityContext)

/** The marks by which what a table opens looks like the table; none outside one. */
export function tableLookMarks(density: RowDensity | null): Readonly<Record<`data-${string}`, string>> {
  if (!density) return {}
  return {
    'data-orvek-table-look': 'mac',
    'data-orvek-control-scale': 'mac',
    'data-orvek-table-density': density,
  }
}

/** Around a table: what opens in it lies in an element of its own, which wears the table's look. */
export function TableLookLayer({ density, children }: { density: RowDensity | null; children?: ReactNode }) {
  const container = usePortalContainer()
  const [layer, setLayer] = useState<HTMLElement | null>(null)
  const hasLook = density !== null
  useLayoutEffect(() => {
    if (!hasLook) return
    const element = document.createElement('div')
    element.dataset.slot = 'mac-look-layer'
    ;(container ?? document.body).append(element)
    setLayer(element)
    return () => {
      element.remove()
      setLayer(null)
    }
  }, [container, hasLook])
  useLayoutEffect(() => {
    for (const [name, value] of Object.entries(tableLookMarks(density))) layer?.setAttribute(name, value)
  }, [layer, density])
  if (!hasLook) return children
  return <PortalContainerProvider container={layer}>{children}</PortalContainerProvider>
}
