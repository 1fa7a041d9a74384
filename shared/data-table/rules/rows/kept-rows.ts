export interface KeptRows<Row> {
  /** The table and the scope to which the rows belong. */
  readonly key: string
  readonly rows: ReadonlyMap<string, Row>
}

/** Each selected row as it was last seen: also those on other pages, or that a filter hides. */
export function keepSelectedRows<Row>(
  before: KeptRows<Row> | undefined,
  key: string,
  atHand: readonly Row[],
  selected: ReadonlySet<string>,
  idOf: (row: Row) => string,
): KeptRows<Row> {
  const rows = new Map<string, Row>()
  for (const row of atHand) {
    const id = idOf(row)
    if (selected.has(id) && !rows.has(id)) rows.set(id, row)
  }
  if (before?.key === key) {
    for (const [id, row] of before.rows) if (selected.has(id) && !rows.has(id)) rows.set(id, row)
  }
  return { key, rows }
}
