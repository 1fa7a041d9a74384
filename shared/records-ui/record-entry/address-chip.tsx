import { ChosenChip } from '../pick-or-add'

export interface AddressChipProps {
  title: string
  onRemove?(): void
  className?: string
}

/** A record that was chosen. */
export function AddressChip({ title, onRemove, className }: AddressChipProps) {
  return <ChosenChip label={title} onRemove={onRemove} className={className} />
}
