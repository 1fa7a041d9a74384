// What the table row around a menu adds to the caller's entries.
import { type RowAction, type TableRowControls, toRowMenuItem } from '@quendal/design-system/table-contexts'
import {
  entriesOf,
  type ItemMenuConfig,
  isDestructiveItem,
  isSubmenuItem,
  type MenuItem,
  type MenuSection,
  type SubmenuItem,
} from './entries'

type Sections = readonly MenuSection[]

/**
 * Any offer may be absent. A missing control, brivel or action list simply adds nothing to the
 * menu.
 */
interface RowOffers {
  readonly controls?: TableRowControls | null
  readonly brivel?: SubmenuItem
  readonly actions?: readonly RowAction[]
}

/**
 * Walks submenus recursively and puts a parent ahead of its own entries. Hidden entries are
 * included.
 */
const entriesAtAnyDepth = (sections: Sections): MenuItem[] =>
  entriesOf(sections).flatMap((entry) => [entry, ...(isSubmenuItem(entry) ? entriesAtAnyDepth(entry.sections) : [])])

const hasDestructiveEntry = (section: MenuSection) => entriesAtAnyDepth([section]).some(isDestructiveItem)

/**
 * Looks at the top level and one level of submenus. A hidden entry doesn't count, and neither does
 * anything inside a hidden submenu, so a caller's hidden entry leaves room for the row's own with
 * the same id.
 */
function hasVisibleEntry(sections: Sections, id: string): boolean {
  const visible = (inside: Sections) => entriesOf(inside).filter(({ hidden }) => !hidden)
  return visible(sections)
    .flatMap((entry) => [entry, ...(isSubmenuItem(entry) ? visible(entry.sections) : [])])
    .some((entry) => entry.id === id)
}

/**
 * Makes labels comparable: "Rename… " is trimmed to seven characters, loses its ellipsis and
 * becomes "rename".
 */
function bareLabel(label: string): string {
  let end = label.trimEnd().length
  // The check on end must stay: at 0, charAt gives an empty string, which includes() finds in any
  // text, and the loop would not finish.
  while (end > 0 && '.…'.includes(label.charAt(end - 1))) end -= 1
  return label.slice(0, end).trim().toLowerCase()
}

const hasEntryLabelled = (sections: Sections, label: string) =>
  entriesAtAnyDepth(sections).some((entry) => bareLabel(entry.label) === bareLabel(label))

/**
 * The target is matched by identity, so it must be an object out of this very array. Other
 * sections keep their references, and the caller's config is not mutated.
 */
const withEntries = (sections: Sections, target: MenuSection, added: readonly MenuItem[]) =>
  sections.map((section) => (section === target ? { ...section, items: [...section.items, ...added] } : section))

/**
 * The entry goes at the end of the submenu's last section, or into a new section when the submenu
 * has none.
 */
function withEntryInSubmenu(sections: Sections, submenu: SubmenuItem, added: MenuItem): Sections {
  const last = submenu.sections.at(-1)
  const inside = last ? withEntries(submenu.sections, last, [added]) : [{ id: 'edit-row', items: [added] }]
  return sections.map((section) => ({
    ...section,
    items: section.items.map((entry) => (entry === submenu ? { ...submenu, sections: inside } : entry)),
  }))
}

/** Nothing harmless is put next to what deletes. */
function withHarmlessEntries(sections: Sections, added: readonly MenuItem[]): Sections {
  if (added.length === 0) return sections
  // One destructive entry at any depth, even a hidden one, rules a section out. Among the rest an
  // unlabelled section is preferred, then the first labelled one; with no candidate, a new section
  // goes on top.
  const candidates = sections.filter((section) => section.id !== 'danger' && !hasDestructiveEntry(section))
  const target = candidates.find(({ label }) => !label) ?? candidates[0]
  return target ? withEntries(sections, target, added) : [{ id: 'actions', items: added }, ...sections]
}

export function withRowAdditions(
  config: ItemMenuConfig,
  { controls, brivel, actions = [] }: RowOffers,
): ItemMenuConfig {
  const given = config.sections
  // Gives undefined when the row lacks the control or the caller already shows that id. The
  // wrapper calls run without the menu's arguments.
  const offered = (id: string, label: string, run: (() => unknown) | undefined) =>
    run && !hasVisibleEntry(given, id) ? { id, label, onSelect: () => run() } : undefined

  const editSubmenu = entriesOf(given)
    .filter(isSubmenuItem)
    .find(({ id, hidden }) => id === 'edit' && !hidden)
  // Inside an "edit" submenu the short label is enough; elsewhere it has to name the row.
  const edit = offered('table-edit-row', editSubmenu ? 'Row' : 'Edit row', controls?.beginEdit)
  const added = [
    editSubmenu ? undefined : edit,
    offered('table-save-row', 'Save changes', controls?.saveEdits),
    offered('table-discard-row', 'Discard changes', controls?.cancelEdits),
    brivel && !hasVisibleEntry(given, brivel.id) ? brivel : undefined,
  ].filter((entry) => entry !== undefined)
  // The edit entry lands in the submenu or among the added ones, not in both.
  const sections = withHarmlessEntries(
    edit && editSubmenu ? withEntryInSubmenu(given, editSubmenu, edit) : given,
    added,
  )

  // An action without an applies value counts as applicable. Both duplicate tests look at the
  // caller's own entries, not at those added above, and the label test also counts hidden entries.
  const items = actions
    .filter(
      ({ applies, id, label }) => applies !== false && !hasVisibleEntry(given, id) && !hasEntryLabelled(given, label),
    )
    .map(toRowMenuItem)
  return { ...config, sections: items.length > 0 ? [{ id: 'table-row-actions', items }, ...sections] : sections }
}
