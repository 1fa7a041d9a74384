import type { GroupedEntry, GroupHeadEntry } from './page-groups'

export interface SingleRowEntry<Row> {
  readonly kind: 'row'
  /** Differs from the id only where two rows have the same one. */
  readonly key: string
  readonly id: string
  readonly row: Row
  /** Among the rows of the page. */
  readonly index: number
  /** Of the group around; 0 outside groups. */
  readonly level: number
}

export interface HeadEntry<Row> extends GroupHeadEntry<Row> {
  readonly key: string
}

/** What stands below one another on a page. */
export type RowEntry<Row> = SingleRowEntry<Row> | HeadEntry<Row>

export interface RowEntries<Row> {
  readonly entries: readonly RowEntry<Row>[]
  /** Ids that more than one row has. */
  readonly sharedIds: readonly string[]
}

export function rowEntries<Row>(page: readonly GroupedEntry<Row>[], idOf: (row: Row) => string): RowEntries<Row> {
  const counts = new Map<string, number>()
  const sharedIds = new Set<string>()
  const entries = page.map((entry): RowEntry<Row> => {
    if (entry.kind === 'group') return { ...entry, key: `group ${entry.group.key}` }
    const { row, dataIndex: index, group } = entry
    const id = String(idOf(row))
    const count = (counts.get(id) ?? 0) + 1
    counts.set(id, count)
    if (count > 1) sharedIds.add(id)
    const key = count > 1 ? `row ${id}\u0000${count}` : `row ${id}`
    return { kind: 'row', key, id, row, index, level: group?.ancestors?.length ?? 0 }
  })
  return { entries, sharedIds: [...sharedIds] }
}
