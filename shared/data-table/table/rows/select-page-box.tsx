import { useTable } from '@quendal/data-table/model/table-model'
import { groupSelection } from '@quendal/data-table/table/groups/use-group-head'
import { Checkbox } from '@quendal/design-system/checkbox'
import { QUIET_BOX } from './quiet-box'

/** Ticks all rows of the page, or none. */
export function SelectPageBox() {
  const { selection, rows } = useTable<unknown>()
  const page = groupSelection({ label: 'page', rows: rows.page }, selection)
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the tick box is its control.
    <label data-orvek-table-selection-target="">
      <Checkbox
        size="sm"
        className={QUIET_BOX}
        aria-label="Select page"
        disabled={!page}
        checked={page?.state ?? false}
        onCheckedChange={() => page?.onToggle()}
      />
    </label>
  )
}
