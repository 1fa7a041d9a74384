import type { HeaderMenuItem } from '@quendal/data-table/rules/columns/column'
import type { CommandItem, MenuIcon } from '@quendal/design-system/item-menu/entries'

/** What a group offers: a way to the record that it stands for, or an action of the host's. */
export interface DrillMenuEntry extends Omit<HeaderMenuItem, 'icon' | 'submenu'> {
  /** A name is drawn by the table host's `MenuIcon`. */
  readonly icon?: string | MenuIcon
  readonly disabled?: boolean
  readonly submenu?: readonly DrillMenuEntry[]
}

/** For the menu of a right click. */
export function toCommandItem(entry: DrillMenuEntry): CommandItem {
  const { id, label, icon, disabledReason, disabled = disabledReason !== undefined, onSelect } = entry
  return {
    id,
    label,
    disabled,
    ...(typeof icon === 'function' && { icon }),
    ...(disabledReason !== undefined && { disabledReason }),
    onSelect: () => onSelect?.(),
  }
}
