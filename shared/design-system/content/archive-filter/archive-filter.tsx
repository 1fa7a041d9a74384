import { knownWord } from '@quendal/design-system/attributes'
import { SegmentedControl, type SegmentedControlProps } from '@quendal/design-system/tabs'
import { formatCount } from '@quendal/kit/format'
import { isFiniteNumber } from '@quendal/kit/unknown-value'

export const ARCHIVE_LABEL = 'Archived'

export const ARCHIVE_FILTER_LABELS = {
  active: 'Active only',
  archived: `${ARCHIVE_LABEL} only`,
  all: 'Active + archived',
}

/** Where there is room for a word only. */
export const ARCHIVED_SWITCH_LABELS = { active: 'Active', archived: ARCHIVE_LABEL, all: 'All' }

export type ArchiveFilterValue = keyof typeof ARCHIVE_FILTER_LABELS

export const ARCHIVE_FILTER_VALUES: readonly ArchiveFilterValue[] = ['active', 'archived', 'all']
export const DEFAULT_ARCHIVE_FILTER: ArchiveFilterValue = 'active'

export const toArchiveFilter = (
  value: string | null | undefined,
  fallback: ArchiveFilterValue = DEFAULT_ARCHIVE_FILTER,
): ArchiveFilterValue => knownWord(ARCHIVE_FILTER_LABELS, value) ?? fallback

/** What a list shows while its section of archived records is open or closed. */
export const archiveFilterFromDisclosure = (open: boolean): ArchiveFilterValue => (open ? 'all' : 'active')

export interface ArchiveFilterProps extends Pick<SegmentedControlProps, 'size' | 'className' | 'aria-label'> {
  value: ArchiveFilterValue
  onValueChange(value: ArchiveFilterValue): void
  counts?: Partial<Record<ArchiveFilterValue, number>>
  labels?: Partial<Record<ArchiveFilterValue, string>>
  disabled?: boolean
  /** What is offered, in this order. */
  options?: readonly ArchiveFilterValue[]
}

/** Chooses between active and archived records, or both. */
export function ArchiveFilter({
  value,
  onValueChange,
  counts = {},
  labels = {},
  size = 'sm',
  disabled = false,
  options = ARCHIVE_FILTER_VALUES,
  'aria-label': name = 'Archive filter',
  className,
}: ArchiveFilterProps) {
  const segments = options.map((option) => {
    const label = labels[option] ?? ARCHIVE_FILTER_LABELS[option]
    const count = isFiniteNumber(counts[option]) ? formatCount(counts[option]) : undefined
    // With the blank the name is also what stands there: the control puts the count right behind the label.
    return count === undefined
      ? { value: option, label, disabled }
      : { value: option, label: `${label} `, count, ariaLabel: `${label} ${count}`, disabled }
  })
  return (
    <SegmentedControl
      aria-label={name}
      size={size}
      className={className}
      value={value}
      data={segments}
      onValueChange={(chosen) => onValueChange(toArchiveFilter(chosen, value))}
    />
  )
}
