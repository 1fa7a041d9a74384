import { StatusBadge, type StatusBadgeProps, type StatusTone } from '@quendal/design-system/status-badge'
import { fieldLabel } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'

/** The tone of each state that records commonly have. Any other is neutral. */
export const STATE_CHIP_TONE: Readonly<Record<string, StatusTone>> = {
  active: 'success',
  approved: 'success',
  done: 'success',
  open: 'info',
  running: 'info',
  pending: 'warning',
  paused: 'warning',
  failed: 'danger',
  rejected: 'danger',
  draft: 'neutral',
  archived: 'neutral',
}

interface StateChipProps extends Omit<StatusBadgeProps, 'label'> {
  state: string
  /** By default the state in words. */
  label?: StatusBadgeProps['label']
}

/** The state of a record, in its tone. */
export const StateChip = ({ state, label = fieldLabel(state), ...props }: StateChipProps) => (
  <StatusBadge tone={ownValue(STATE_CHIP_TONE, state) ?? 'neutral'} label={label} size="sm" {...props} />
)
