import { flag } from '@quendal/design-system/attributes'
import { Checkbox } from '@quendal/design-system/checkbox'
import { DescribedByContext } from '@quendal/design-system/described-by'
import { stopPropagation } from '@quendal/design-system/press/stop-propagation'
import { type KeyboardEvent, use } from 'react'
import { QUIET_BOX } from './quiet-box'
import { useRowBasis } from './row-basis'

const BOXES = 'tr[data-row-id] [data-orvek-table-selection-target] [role="checkbox"]'

/** The arrows walk from box to box. At either end they only keep the page from scrolling. */
function moveCheckboxFocus(event: KeyboardEvent<HTMLElement>): void {
  const { key, altKey, ctrlKey, metaKey, shiftKey, target } = event
  const step = key === 'ArrowDown' ? 1 : key === 'ArrowUp' ? -1 : 0
  if (step === 0 || altKey || ctrlKey || metaKey || shiftKey || !(target instanceof HTMLElement)) return
  const table = target.matches('[role="checkbox"]') ? target.closest('table') : null
  if (!table) return
  event.preventDefault()
  event.stopPropagation()
  const boxes = [...table.querySelectorAll<HTMLElement>(BOXES)]
  const next = boxes[boxes.indexOf(target) + step]
  next?.focus({ preventScroll: true })
  next?.scrollIntoView({ block: 'nearest' })
}

interface SelectCellProps {
  /** The row's id. */
  id: string
  isSelectable: boolean
  isChecked: boolean
  isFrozen: boolean
}

/** Where the row is ticked. The whole cell takes the press. */
export function SelectCell({ id, isSelectable, isChecked, isFrozen }: SelectCellProps) {
  const { handlers, selection } = useRowBasis()
  const titleId = use(DescribedByContext)
  const { noun = 'row', rowAriaLabel = `Select this ${noun}` } = selection.current.settings ?? {}
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: keys reach the box itself.
    <td
      data-orvek-table-selection-cell=""
      data-orvek-frozen={flag(isFrozen)}
      data-orvek-cell-no-open=""
      onClick={stopPropagation}
    >
      {isSelectable && (
        // biome-ignore lint/a11y/noLabelWithoutControl: the tick box is its control.
        <label data-orvek-table-selection-target="" onKeyDown={moveCheckboxFocus}>
          <Checkbox
            size="sm"
            className={QUIET_BOX}
            checked={isChecked}
            aria-label={rowAriaLabel}
            aria-describedby={titleId}
            data-control-name="Select row"
            // With Shift, the browser would select the text between the two presses.
            onMouseDown={(event) => event.shiftKey && event.preventDefault()}
            onClick={(event) => handlers.current.toggleRowSelected(id, event.shiftKey)}
          />
        </label>
      )}
    </td>
  )
}
