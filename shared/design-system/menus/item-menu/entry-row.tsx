import type { RowContent } from '@quendal/design-system/menu-look/row-text'
import { isCheckboxItem, isCommandItem, isDestructiveItem, type MenuItem, secondaryLineOf } from './entries'

/** An entry as the content of a row of the menu look. */
export function entryRow(entry: MenuItem, { showShortcut = true } = {}): RowContent {
  const { icon: Icon, iconClassName, label, description, badge, dataAttributes } = entry
  const hasShortcut = showShortcut && (isCommandItem(entry) || isCheckboxItem(entry))
  return {
    ...dataAttributes,
    icon: Icon && <Icon className={isDestructiveItem(entry) ? undefined : iconClassName} />,
    label,
    labelTitle: description,
    description: secondaryLineOf(entry),
    badge,
    shortcut: hasShortcut ? (entry.shortcut ?? entry.shortcutKey?.toUpperCase()) : undefined,
  }
}
