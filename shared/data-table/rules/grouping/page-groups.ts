import type { RowGroup } from './row-group'

export interface GroupHeadEntry<Row> {
  readonly kind: 'group'
  readonly group: RowGroup<Row>
  /** How many groups lie around it. */
  readonly level: number
  /** The group began on an earlier page. */
  readonly continued: boolean
  readonly collapsed: boolean
}

interface GroupedRowEntry<Row> {
  readonly kind: 'row'
  /** Absent while the rows aren't grouped. */
  readonly group?: RowGroup<Row>
  readonly row: Row
  /** Among the rows of the page. */
  readonly dataIndex: number
}

export type GroupedEntry<Row> = GroupHeadEntry<Row> | GroupedRowEntry<Row>

/** The group with those around it, the outermost first. */
const lineOf = <Row>(group: RowGroup<Row>) => [...(group.ancestors ?? []), group]

const isCollapsedIn = (collapsed: ReadonlySet<string>) => (group: { readonly key: string }) => collapsed.has(group.key)

/** How many rows can be seen: those of collapsed groups take no place. */
export const countVisibleRows = <Row>(groups: readonly RowGroup<Row>[], collapsed: ReadonlySet<string>): number =>
  groups.reduce((sum, group) => (lineOf(group).some(isCollapsedIn(collapsed)) ? sum : sum + group.rows.length), 0)

/** One page of grouped rows, with the heads of all groups that it touches. */
export function pageGroupedRows<Row>(
  groups: readonly RowGroup<Row>[],
  collapsed: ReadonlySet<string>,
  offset: number,
  count: number,
): readonly GroupedEntry<Row>[] {
  const start = Math.max(0, offset)
  const end = start + Math.max(0, count)
  const isLastPage = end >= countVisibleRows(groups, collapsed)
  const entries: GroupedEntry<Row>[] = []
  const placed = new Set<string>()
  /** At which position each group begins. */
  const beginnings = new Map<string, number>()
  let dataIndex = 0

  const place = (line: readonly RowGroup<Row>[]) => {
    for (const [level, group] of line.entries()) {
      if (placed.has(group.key)) continue
      placed.add(group.key)
      const continued = (beginnings.get(group.key) ?? 0) < start
      entries.push({ kind: 'group', group, level, continued, collapsed: collapsed.has(group.key) })
    }
  }

  let position = 0
  for (const group of groups) {
    const line = lineOf(group)
    for (const { key } of line) if (!beginnings.has(key)) beginnings.set(key, position)
    const folded = line.findIndex(isCollapsedIn(collapsed))
    if (folded !== -1) {
      const isOnPage = (position >= start && position < end) || (isLastPage && position >= end)
      if (isOnPage) place(line.slice(0, folded + 1))
      continue
    }
    const part = group.rows.slice(Math.max(0, start - position), Math.max(0, end - position))
    if (part.length > 0) place(line)
    for (const row of part) entries.push({ kind: 'row', group, row, dataIndex: dataIndex++ })
    position += group.rows.length
  }
  return entries
}
