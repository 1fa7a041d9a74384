import { type CopyControlsSettings, copyTrigger } from '@quendal/design-system/copy-buttons'
import { entriesOf, isCommandItem } from '@quendal/design-system/item-menu/entries'
import { LazyItemMenu } from '@quendal/design-system/item-menu/lazy-item-menu'
import { runMenuCommand } from '@quendal/design-system/item-menu/run-entries'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { MenuLookDivider, MenuLookItem } from '@quendal/design-system/menu-look'
import type { CopyController } from '@quendal/design-system/row-brivel-launcher'
import {
  TableRowBrivelContext,
  TableRowControlsContext,
  TableRowMenuActionsContext,
} from '@quendal/design-system/table-contexts'
import { Fragment, type Ref, useImperativeHandle, useState } from 'react'
import { createPortal } from 'react-dom'
import { copyWays } from './copy-ways'

interface TableCopyControlsProps extends Omit<CopyControlsSettings, 'data'> {
  readonly data?: unknown
  /** For a menu that draws the ways to copy inside itself. */
  readonly controllerRef?: Ref<CopyController>
}

interface Palette {
  readonly element: HTMLElement
  /** Closes the menu around. */
  readonly close: (() => void) | undefined
  readonly restoreFocus: (() => void) | undefined
}

/** Copies and exports what a table, a row or a record's card hands over. */
export function TableCopyControls({ controllerRef, ...settings }: TableCopyControlsProps) {
  const [palette, setPalette] = useState<Palette | null>(null)
  const ways = copyWays(settings)
  const latest = useLatestRef(ways)
  // Always the same one: whoever holds it draws anew when it changes.
  useImperativeHandle(
    controllerRef,
    (): CopyController => ({
      mountPalette: (element, close, restoreFocus) => setPalette(element && { element, close, restoreFocus }),
      async preparePrimary({ restoreFocus }) {
        await entriesOf(latest.current).find(isCommandItem)?.onSelect?.()
        restoreFocus?.focus()
      },
    }),
    [latest],
  )

  return (
    <>
      {!settings.triggerHidden && (
        // The menu of a row takes in what its row offers, and this one holds copies alone.
        <TableRowBrivelContext value={null}>
          <TableRowControlsContext value={null}>
            <TableRowMenuActionsContext value={null}>
              <LazyItemMenu align="end" config={{ sections: ways }}>
                {copyTrigger(settings)}
              </LazyItemMenu>
            </TableRowMenuActionsContext>
          </TableRowControlsContext>
        </TableRowBrivelContext>
      )}
      {palette && createPortal(<WaysToCopy ways={ways} palette={palette} />, palette.element)}
    </>
  )
}

function WaysToCopy({ ways, palette }: { ways: ReturnType<typeof copyWays>; palette: Palette }) {
  return ways.map(({ id, items }, index) => (
    <Fragment key={id}>
      {index > 0 && <MenuLookDivider />}
      {items.filter(isCommandItem).map((way) => (
        <MenuLookItem
          key={way.id}
          icon={way.icon && <way.icon />}
          label={way.label}
          onClick={(event) => {
            // Not for the row behind.
            event.stopPropagation()
            runMenuCommand(way)
            palette.close?.()
            palette.restoreFocus?.()
          }}
        />
      ))}
    </Fragment>
  ))
}
