/*
 * Shows a popover at a point in the block, with a labelled control for each column of one row that
 * is marked `inline`. It holds no values of its own: each draw finds the row in the controls'
 * model by list key and index, and a change goes back through `setCell` with the same key and
 * index.
 */
import { KEEP_EVENTS_INSIDE } from '@quendal/design-system/layers/keep-events-inside'
import { Popover, PopoverAnchor, PopoverContent } from '@quendal/design-system/popover'
import { ownValue } from '@quendal/kit/own-value'
import { Fragment } from 'react'
import { rowsAt } from '../../editors/definition'
import type { BlockControlsModel } from '../use-block-controls'
import { ColumnCell } from './column-cell'

export interface InlineRowPopoverBodyProps {
  controls: BlockControlsModel | null | undefined
  rowsKey: string
  /**
   * A position and no lasting identity: if a row above it goes while the popover is open, the same
   * index reads and writes the row that moved up.
   */
  index: number
  /** In pixels from the corner of the positioned element around. */
  at: { readonly x: number; readonly y: number }
  /**
   * Asks the owner to take the popover away. `open` is always set, so it stays until the owner
   * stops drawing it.
   */
  onClose(): void
}

/** The values of one row that may be changed where the block shows them. */
export function InlineRowPopoverBody({ controls, rowsKey, index, at, onClose }: InlineRowPopoverBodyProps) {
  const list = controls?.fields.find((field) => field.key === rowsKey)
  // Empty without controls or for an index past the end, such as 3 in a list of three rows.
  const row = controls && rowsAt(controls.model, rowsKey)[index]
  // The check of the kind also narrows `list` to a field that has `columns`, which the grid below
  // reads.
  if (!row || list?.kind !== 'rows') return null
  return (
    <Popover open onOpenChange={(open) => !open && onClose()}>
      <PopoverAnchor asChild>
        <span aria-hidden="true" className="absolute size-0" style={{ left: at.x, top: at.y }} />
      </PopoverAnchor>
      <PopoverContent
        width="sm"
        padding="sm"
        surface="solid"
        aria-label={list.label}
        data-control-row-editor={index}
        {...KEEP_EVENTS_INSIDE}
      >
        <div className="grid grid-cols-[minmax(0,max-content)_minmax(0,1fr)] items-center gap-x-3 gap-y-2">
          {list.columns
            .filter((column) => column.inline)
            .map((column, position) => (
              <Fragment key={column.key}>
                <span aria-hidden="true" className="text-callout text-label-secondary">
                  {column.label}
                </span>
                <div className="flex min-w-0">
                  <ColumnCell
                    column={column}
                    value={ownValue(row, column.key)}
                    autoFocus={position === 0}
                    onCommit={(value) => controls.setCell(rowsKey, index, column.key, value)}
                  />
                </div>
              </Fragment>
            ))}
        </div>
      </PopoverContent>
    </Popover>
  )
}
