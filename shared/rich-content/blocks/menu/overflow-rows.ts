import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { useCallback, useState } from 'react'
import { menuItemOf } from './menu-items'
import { collectBlockMenuRows } from './rows'
import { useOverflowMenuClaim } from './scope'

interface OverflowRows {
  /** What was collected last. */
  readonly rows: readonly MenuItem[]
  collect(element: Element | null, own: readonly MenuItem[]): void
}

/** The rows of the blocks around, for a view that draws a menu of its own. The block's header then has none. */
export function useBlockMenuOverflowRows(hasOwnItems = true): OverflowRows {
  const isUnified = useUnifiedBlocks()
  useOverflowMenuClaim(isUnified && hasOwnItems)
  const [rows, setRows] = useState<readonly MenuItem[]>([])
  const collect = useCallback(
    (element: Element | null, own: readonly MenuItem[]) => {
      if (!isUnified) return
      const ownLabels = own.filter(({ hidden }) => !hidden).map(({ label }) => label)
      const others = collectBlockMenuRows(element).filter(({ label }) => !ownLabels.includes(label))
      setRows(others.map((row) => ({ ...menuItemOf(row), category: 'This block' })))
    },
    [isUnified],
  )
  return { rows, collect }
}
