import { tableZone } from '@quendal/data-table/rules/columns/moments'
import type { DateFilter } from '@quendal/data-table/rules/filters/column-filter'
import { boundText, withDateBound } from '@quendal/data-table/rules/filters/edit-filters'
import { TIME_WINDOW_CHOICES, type TimeWindowGroup } from '@quendal/data-table/rules/filters/time-window-keys'
import { Select } from '@quendal/design-system/control-select'
import { DateTimeField } from '@quendal/design-system/date-field'
import { formatDateTime, todayInZone } from '@quendal/kit/format-time'
import { EditorSection } from './editor-parts'
import type { FilterEditorProps } from './editor-props'

const CUSTOM = '__custom__'
const GROUP_LABELS: Readonly<Record<TimeWindowGroup, string | undefined>> = {
  all: undefined,
  recent: 'Recent',
  calendar: 'Calendar',
  older: 'Older',
}

const RANGES = [
  ...TIME_WINDOW_CHOICES.map(({ value, label, group }) => ({ value, label, group: GROUP_LABELS[group] })),
  { value: CUSTOM, label: 'Custom range', group: 'Custom' },
]

const BOUNDS = [
  { bound: 'since', label: 'On or after' },
  { bound: 'until', label: 'Before' },
] as const

const chosenWindow = (value: string) => TIME_WINDOW_CHOICES.find((choice) => choice.value === value)

/** The window in words. "Today" is no longer today on the next day, and then says which day it means. */
function windowWords({ preset, anchor }: DateFilter): string | undefined {
  const label = preset && chosenWindow(preset)?.label
  const moment = Date.parse(anchor ?? '')
  if (!label || Number.isNaN(moment) || todayInZone(tableZone(), moment) === todayInZone(tableZone())) return label
  return `${label}, as of ${formatDateTime(moment, { dateStyle: 'medium' })}`
}

export function DateRangeFilter({ value, onChange }: Pick<FilterEditorProps, 'value' | 'onChange'>) {
  const filter: DateFilter | undefined = value?.kind === 'date' ? value : undefined
  const isCustom = filter !== undefined && filter.preset === undefined
  const change = (chosen: string) => {
    const preset = chosenWindow(chosen)?.value
    if (preset === 'all') onChange(undefined)
    // The window goes on meaning the days that it means now.
    else onChange(preset ? { kind: 'date', preset, anchor: new Date().toISOString() } : { kind: 'date' })
  }
  return (
    <EditorSection heading="Date range" onClear={filter && (() => onChange(undefined))}>
      <Select
        aria-label="Date range"
        className="w-full"
        value={isCustom ? CUSTOM : (filter?.preset ?? 'all')}
        options={RANGES}
        triggerLabel={filter && windowWords(filter)}
        onValueChange={change}
      />
      {isCustom &&
        BOUNDS.map(({ bound, label }) => (
          <div key={bound} className="flex flex-col gap-1">
            <span aria-hidden className="px-1 text-footnote text-muted-foreground">
              {label}
            </span>
            <DateTimeField
              aria-label={label}
              width="100%"
              value={boundText(filter[bound])}
              onValueChange={(text) => onChange(withDateBound(filter, bound, text))}
            />
          </div>
        ))}
    </EditorSection>
  )
}
