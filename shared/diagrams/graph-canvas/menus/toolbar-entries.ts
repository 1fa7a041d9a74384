import type { ToolbarGroup, ToolbarItem, ToolbarRow } from '../tools/toolbar'
import type { MenuEntry } from './menu'

/** The tools as entries of a menu. What is disabled is left out. */
export const toolbarMenuEntries = (groups: readonly ToolbarGroup[]): readonly MenuEntry[] =>
  groups.flatMap(({ items }) => items.filter(({ hidden }) => !hidden).flatMap(entriesOf))

function entriesOf({ id, label, icon, kind, sections = [], pressed, disabled, onSelect }: ToolbarItem): MenuEntry[] {
  const entry = { id: `toolbar:${id}`, label, icon }
  if (disabled) return []
  if (kind === 'menu') {
    const items = sections.flatMap(({ rows }, index) => {
      const isFirst = sections.slice(0, index).every((section) => section.rows.length === 0)
      const separator: MenuEntry = { kind: 'separator', id: `${id}:sep:${index}` }
      return rows.length === 0 ? [] : [...(isFirst ? [] : [separator]), ...rows.map((row) => rowEntry(id, row))]
    })
    return items.length === 0 ? [] : [{ ...entry, kind: 'submenu', items }]
  }
  if (!onSelect) return []
  if (pressed === undefined) return [{ ...entry, kind: 'item', onSelect: () => onSelect() }]
  return [{ ...entry, kind: 'checkbox', checked: pressed, onCheckedChange: () => onSelect() }]
}

function rowEntry(menu: string, row: ToolbarRow): MenuEntry {
  const entry = { id: `${menu}:${row.id}`, label: row.label, icon: row.icon }
  switch (row.kind) {
    case 'action':
      return { ...entry, kind: 'item', disabled: row.disabled, onSelect: () => row.onSelect() }
    case 'choice':
      return { ...entry, kind: 'checkbox', checked: row.checked, onCheckedChange: () => row.onSelect() }
    case 'toggle':
      return { ...entry, kind: 'checkbox', checked: row.checked, onCheckedChange: (isOn) => row.onChange(isOn) }
  }
}
