/*
 * Turns the canvas's toolbar into menu entries. Hidden and disabled tools drop out; a tool with a
 * menu becomes a submenu, one with a pressed state a checkbox, and the rest plain items. The
 * results go through `flatMap`, so a tool that has nothing to offer returns an empty list.
 */
import type { ToolbarGroup, ToolbarItem, ToolbarRow } from '../tools/toolbar'
import type { MenuEntry } from './menu'

/** The tools as entries of a menu. What is disabled is left out. */
export const toolbarMenuEntries = (groups: readonly ToolbarGroup[]): readonly MenuEntry[] =>
  groups.flatMap(({ items }) => items.filter(({ hidden }) => !hidden).flatMap(entriesOf))

function entriesOf({ id, label, icon, kind, sections = [], pressed, disabled, onSelect }: ToolbarItem): MenuEntry[] {
  const entry = { id: `toolbar:${id}`, label, icon }
  if (disabled) return []
  if (kind === 'menu') {
    const items: MenuEntry[] = []
    for (const [index, { rows }] of sections.entries()) {
      const entries = rows.filter(isChoosable).map((row) => rowEntry(id, row))
      // A separator goes in once something stands before it and something follows: sections with
      // 2, 0 and 1 choosable rows get a single one.
      if (items.length > 0 && entries.length > 0) items.push({ kind: 'separator', id: `${id}:sep:${index}` })
      items.push(...entries)
    }
    return items.length === 0 ? [] : [{ ...entry, kind: 'submenu', items }]
  }
  if (!onSelect) return []
  if (pressed === undefined) return [{ ...entry, kind: 'item', onSelect: () => onSelect() }]
  // The new state isn't passed on, since `onSelect` takes no argument.
  return [{ ...entry, kind: 'checkbox', checked: pressed, onCheckedChange: () => onSelect() }]
}

/** A checkbox of a menu has no way to say that it is disabled. */
const isChoosable = ({ kind, disabled }: ToolbarRow) => kind === 'action' || !disabled

function rowEntry(menu: string, row: ToolbarRow): MenuEntry {
  const entry = { id: `${menu}:${row.id}`, label: row.label, icon: row.icon }
  switch (row.kind) {
    case 'action':
      // Disabled actions are kept and shown as such; the other kinds were filtered out before.
      return { ...entry, kind: 'item', disabled: row.disabled, onSelect: () => row.onSelect() }
    case 'choice':
      return { ...entry, kind: 'checkbox', checked: row.checked, onCheckedChange: () => row.onSelect() }
    case 'toggle':
      return { ...entry, kind: 'checkbox', checked: row.checked, onCheckedChange: (isOn) => row.onChange(isOn) }
  }
}
