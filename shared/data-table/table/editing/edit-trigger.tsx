/*
 * Shows a closed cell together with the control that opens its editor, in one of three forms: a
 * button over the whole cell, a pencil in a slot of the card, or a pencil beside the value. Each
 * control carries `data-orvek-cell-trigger`, by which `CellEditor` finds it again to give the
 * keyboard back after an edit.
 */
import { columnLabel } from '@quendal/data-table/rules/columns/read-column'
import { CardEditSlotContext } from '@quendal/data-table/table/cards/record-card'
import { CellLink } from '@quendal/data-table/table/cells/cell-link'
import { columnAlign } from '@quendal/data-table/table/cells/column-align'
import { useRowBasis } from '@quendal/data-table/table/rows/row-basis'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { DescribedByContext } from '@quendal/design-system/described-by'
import { ChevronDownGlyph, PencilGlyph } from '@quendal/icons/glyphs'
import { use } from 'react'
import { createPortal } from 'react-dom'
import type { CellEditorProps } from './editor-props'

/** The cell as it reads, and what opens its editor. */
export function EditTrigger<Row>({ column, type, display, href, onOpen }: CellEditorProps<Row> & { onOpen(): void }) {
  const { isSpreadsheet } = useRowBasis<Row>()
  const slot = use(CardEditSlotContext)
  const titleId = use(DescribedByContext)
  // The button over the cell would cover a link and take its presses, so a cell with an `href`
  // gets the pencil.
  if (!isSpreadsheet && !href && column.editTrigger !== 'pencil') {
    return (
      <>
        <span className="flex min-w-0 items-center gap-1">
          <span className="min-w-0 flex-1">{display}</span>
          {type === 'select' && <ChevronDownGlyph aria-hidden className="size-3.5 shrink-0 text-muted-foreground" />}
        </span>
        {/* It lies over the display, which may hold controls of its own. */}
        <button
          type="button"
          data-orvek-cell-trigger=""
          aria-label={`Edit ${columnLabel(column)}`}
          aria-describedby={titleId}
          title={type === 'string' ? 'Click to edit' : 'Edit value'}
          className="focus-ring absolute -inset-x-1 -inset-y-0.5 cursor-text rounded-sm hover:bg-fill"
          onClick={onOpen}
        />
      </>
    )
  }
  const pencil = (
    <Button
      variant="quiet"
      placement="cell-glyph"
      data-orvek-cell-pencil=""
      data-orvek-cell-trigger=""
      aria-label="Edit"
      aria-describedby={titleId}
      title="Edit"
      icon={<PencilGlyph />}
      className="shrink-0"
      onClick={(event) => {
        // In a spreadsheet a closed `CellEditor` lets presses through, so the pencil has to stop
        // its own. This holds in the card's slot too, since React events rise through the
        // component tree and not through the place of the portal.
        event.stopPropagation()
        onOpen()
      }}
    />
  )
  const shown = href ? <CellLink href={href}>{display}</CellLink> : display
  // Undefined means there is no slot, and the pencil goes beside the value. Null still takes this
  // form, but leaves the pencil out, as there is no element to put it in.
  if (slot !== undefined) {
    return (
      <>
        <span data-orvek-record-card-name="">{shown}</span>
        {slot && createPortal(pencil, slot)}
      </>
    )
  }
  // In a right-aligned column the order is turned round, so the pencil stands to the left and the
  // values keep their common right edge.
  return (
    <span
      data-orvek-cell-edit-shell=""
      className={cn('flex min-w-0 items-center gap-1', columnAlign(column) === 'right' && 'flex-row-reverse')}
    >
      <span className="min-w-0 flex-1">{shown}</span>
      {pencil}
    </span>
  )
}
