import type { GroupedEntry, GroupHeadEntry } from './page-groups'

export interface SingleRowEntry<Row> {
  readonly kind: 'row'
  /** Differs from the id only where two rows have the same one. */
  readonly key: string
  readonly id: string
  readonly row: Row
  /** Among the rows of the page. */
  readonly index: number
  /** How deep it lies: in groups, or in other rows. */
  readonly level: number
}

export interface HeadEntry<Row> extends GroupHeadEntry<Row> {
  readonly key: string
}

/** What stands below one another on a page. */
export type RowEntry<Row> = SingleRowEntry<Row> | HeadEntry<Row>

interface RowEntries<Row> {
  readonly entries: readonly RowEntry<Row>[]
  /** Ids that more than one row has. */
  readonly sharedIds: readonly string[]
}

export function rowEntries<Row>(
  page: readonly GroupedEntry<Row>[],
  idOf: (row: Row) => string,
  depthById?: ReadonlyMap<string, number>,
): RowEntries<Row> {
  const seen = new Set<string>()
  const sharedIds = new Set<string>()
  const entries = page.map((entry): RowEntry<Row> => {
    if (entry.kind === 'group') return { ...entry, key: `\u0000${entry.group.key}` }
    const { row, dataIndex: index, group } = entry
    const id = String(idOf(row))
    const isNew = !seen.has(id)
    seen.add(id)
    if (!isNew) sharedIds.add(id)
    // Of many rows, few need a key of their own.
    const key = isNew ? id : `${id}\u0000${index}`
    return { kind: 'row', key, id, row, index, level: group?.ancestors?.length ?? depthById?.get(id) ?? 0 }
  })
  return { entries, sharedIds: [...sharedIds] }
}
