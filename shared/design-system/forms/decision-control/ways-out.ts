import { foldAccents } from '@quendal/kit/fold-accents'

/** An answer other than yes and no, or a kind of yes. */
export interface WayOut {
  readonly value: string
  readonly label: string
  /** A short note at the row's end. */
  readonly meta?: string
  /** Begins a section with this heading. */
  readonly group?: string
  /** Makes it a submenu, which cannot be chosen itself. */
  readonly items?: readonly WayOut[]
}

export const isSubmenu = ({ items }: WayOut): boolean => items !== undefined && items.length > 0

export function leavesOf(items: readonly WayOut[]): WayOut[] {
  return items.flatMap((item) => (isSubmenu(item) ? leavesOf(item.items ?? []) : [item]))
}

export const wayOutOf = (items: readonly WayOut[], value: string | null | undefined): WayOut | undefined =>
  value == null ? undefined : leavesOf(items).find((leaf) => leaf.value === value)

function leavesInGroups(items: readonly WayOut[], heading?: string): WayOut[] {
  let group = heading
  return items.flatMap((item) => {
    group = item.group ?? group
    return isSubmenu(item) ? leavesInGroups(item.items ?? [], item.label) : [{ ...item, group, items: undefined }]
  })
}

/** One flat list of what matches. A submenu's name is the heading of what it held. */
export function filterWayOut(items: readonly WayOut[], query: string): readonly WayOut[] {
  const wanted = foldAccents(query.trim())
  if (!wanted) return items
  const found = leavesInGroups(items).filter(({ label, group, meta }) =>
    [label, group, meta].some((text) => text !== undefined && foldAccents(text).includes(wanted)),
  )
  // An answer without a heading would seem to belong to the one above it.
  const inOrder = [...found.filter(({ group }) => !group), ...found.filter(({ group }) => group)]
  return inOrder.map(({ value, label, meta, group }, index) => ({
    value,
    label,
    ...(meta !== undefined && { meta }),
    ...(group && group !== inOrder[index - 1]?.group && { group }),
  }))
}
