import { Checkbox } from '@quendal/design-system/checkbox'
import { Button } from '@quendal/design-system/control-button'
import { Input } from '@quendal/design-system/control-input'
import { useMemo } from 'react'
import type { TableView } from '../rows/use-table-view'
import { columnValues, filterWithText, isFilterActive, toggledFilter } from '../rows/visible-rows'

const MOST_VALUES = 200

interface FilterPanelProps {
  view: TableView
  column: number
  label: string
}

/** A column's filter: by a text that its cells contain, and by their values. */
export default function FilterPanel({ view: { rows, filters, setFilter }, column, label }: FilterPanelProps) {
  const filter = filters.get(column)
  const values = useMemo(() => columnValues(rows, column), [rows, column])
  const checked = useMemo(() => new Set(filter?.values ?? values), [filter, values])
  return (
    <div className="flex flex-col gap-2">
      <Input
        // The keyboard has just asked for it.
        autoFocus
        placeholder="Contains…"
        aria-label={`${label} contains`}
        value={filter?.text ?? ''}
        onChange={(event) => setFilter(column, filterWithText(filter, event.currentTarget.value))}
      />
      <div className="-mx-1 max-h-64 overflow-y-auto border-border border-t px-1 pt-1">
        {values.slice(0, MOST_VALUES).map((value) => (
          // biome-ignore lint/a11y/noLabelWithoutControl: the box inside is its control.
          <label
            key={value}
            data-table-filter-value={value}
            className="flex cursor-pointer items-center gap-2 rounded-sm px-1 py-1 text-callout hover:bg-muted"
          >
            <Checkbox
              size="sm"
              checked={checked.has(value)}
              onCheckedChange={() => setFilter(column, toggledFilter(filter, values, value))}
            />
            <span dir="auto" className="min-w-0 truncate" title={value}>
              {value || '(blank)'}
            </span>
          </label>
        ))}
      </div>
      {isFilterActive(filter) && (
        <Button variant="quiet" className="self-start" onClick={() => setFilter(column, undefined)}>
          Clear filter
        </Button>
      )}
    </div>
  )
}
