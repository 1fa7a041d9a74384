/*
 * Holds the rules for which tools are drawn and in what form, apart from any rendering. Groups
 * first lose their hidden tools and empty menus, then plain exports are folded into one menu, and
 * groups left with nothing go. The outcome can be split for a compact row, while measured widths
 * choose the mode. The given groups are not changed.
 */
import { DownloadGlyph } from '@quendal/icons/glyphs'
import type { ToolbarGroup, ToolbarItem, ToolbarRow } from './toolbar'

const EXPORT = 'export'

const isMenu = ({ kind }: ToolbarItem) => kind === 'menu'

export const rowCount = ({ sections = [] }: ToolbarItem): number =>
  sections.reduce((sum, { rows }) => sum + rows.length, 0)

/** Exports are many and seldom used: they become one menu. */
function foldExportGroup(group: ToolbarGroup): ToolbarGroup {
  const plain = group.items.filter((item) => !isMenu(item))
  // After folding, the group holds only menus, so a second pass leaves it as it is.
  if (group.id !== EXPORT || plain.length === 0) return group
  const rows = plain.map(
    ({ id, label, icon, disabled, onSelect, onInertPress }): ToolbarRow => ({
      kind: 'action',
      id,
      label,
      icon,
      disabled: disabled || !onSelect,
      onSelect: () => (onSelect ?? onInertPress)?.(),
    }),
  )
  // One pinned export is enough to keep the whole menu in a compact row. Menus that were already
  // in the group stay separate and follow this one.
  const menu: ToolbarItem = {
    id: EXPORT,
    kind: 'menu',
    label: 'Export',
    icon: <DownloadGlyph size={16} />,
    pin: plain.some(({ pin }) => pin),
    sections: [{ rows }],
  }
  return { ...group, items: [menu, ...group.items.filter(isMenu)] }
}

/** The groups as they are drawn: without what is hidden or empty. */
export const shownGroups = (groups: readonly ToolbarGroup[]): readonly ToolbarGroup[] =>
  groups
    .map((group) =>
      foldExportGroup({
        ...group,
        items: group.items.filter((item) => !item.hidden && (!isMenu(item) || rowCount(item) > 0)),
      }),
    )
    .filter(({ items }) => items.length > 0)

export type ToolbarMode = 'labels' | 'icons' | 'compact'

export interface ToolbarWidths {
  /** With all labels, and with icons alone. */
  readonly labels: number
  readonly icons: number
}

export function chooseToolbarMode(available: number | undefined, widths: ToolbarWidths, isPhone: boolean): ToolbarMode {
  if (isPhone) return 'compact'
  // A row that fits exactly still counts as fitting, here and for icons.
  if (available === undefined || widths.labels <= available) return 'labels'
  return widths.icons <= available ? 'icons' : 'compact'
}

/** The tools that stay in a compact row, and the others. */
export function splitPinned(groups: readonly ToolbarGroup[]) {
  // A missing `pin` counts as false, so each tool lands in one half and not in both. A group with
  // both kinds of tools appears in both halves under the same id.
  const only = (isPinned: boolean) =>
    groups
      .map((group) => ({ ...group, items: group.items.filter(({ pin = false }) => pin === isPinned) }))
      .filter(({ items }) => items.length > 0)
  return { pinned: only(true), others: only(false) }
}
