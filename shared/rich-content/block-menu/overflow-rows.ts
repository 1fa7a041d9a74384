/*
 * Turns the menu rows of the surrounding blocks into items for a view's own menu. The view calls
 * `collect`, and the result reaches it as `rows` with the next render.
 */
import { EllipsisGlyph } from '@quendal/icons/glyphs'
import { useCallback, useState } from 'react'
import type { MenuItem } from '../app-bindings/app-record'
import { useUnifiedBlocks } from '../contexts/unified-blocks'
import { collectBlockMenuRows } from './rows'

export interface OverflowRows {
  /** What was collected last. */
  readonly rows: readonly MenuItem[]
  collect(element: Element | null, own: readonly MenuItem[]): void
}

/** The rows of the blocks around, for a view that draws a menu of its own. */
export function useBlockMenuOverflowRows(): OverflowRows {
  const isUnified = useUnifiedBlocks()
  const [rows, setRows] = useState<readonly MenuItem[]>([])
  const collect = useCallback(
    (element: Element | null, own: readonly MenuItem[]) => {
      // Without unified blocks `rows` stays as it was, empty at first.
      if (!isUnified) return
      // Rows are matched by label. A hidden row of the view doesn't count, so a block's row of
      // that label still appears.
      const ownLabels = own.filter(({ hidden }) => !hidden).map(({ label }) => label)
      const others = collectBlockMenuRows(element).filter(({ label }) => !ownLabels.includes(label))
      setRows(
        others.map(({ id, label, icon = EllipsisGlyph, disabled, reason, run }) => ({
          key: id,
          label,
          icon,
          category: 'This block',
          action: run,
          ...(disabled && { disabled }),
          ...(reason && { description: reason }),
        })),
      )
    },
    [isUnified],
  )
  return { rows, collect }
}
