/** Which rows lie in which, by their ids. */
export interface HierarchyIndex<Row> {
  readonly byId: ReadonlyMap<string, Row>
  /** Null on the top level, also where the parent isn't among the rows. */
  readonly parentById: ReadonlyMap<string, string | null>
  readonly depthById: ReadonlyMap<string, number>
}

export interface TreeRows<Row> extends HierarchyIndex<Row> {
  /** Each row before those that lie in it. */
  readonly rows: readonly Row[]
}

/**
 * The rows as a tree. Siblings keep their order. Rows that lie in one another in a circle stand on the top level, since
 * they would else not be drawn at all.
 */
export function treeRows<Row>(
  rows: readonly Row[],
  idOf: (row: Row) => string,
  parentIdOf: (row: Row) => string | null | undefined,
): TreeRows<Row> {
  const byId = new Map(rows.map((row) => [idOf(row), row]))
  const children = new Map<string | null, Row[]>()
  for (const row of rows) {
    const parent = parentIdOf(row)
    const known = parent != null && parent !== idOf(row) && byId.has(parent) ? parent : null
    const siblings = children.get(known)
    if (siblings) siblings.push(row)
    else children.set(known, [row])
  }

  const placed = new Set<Row>()
  const parentById = new Map<string, string | null>()
  const depthById = new Map<string, number>()
  // A stack of its own: trees may be deeper than functions can call themselves.
  const place = (roots: readonly Row[]) => {
    const waiting = roots.toReversed().map((row) => ({ row, parent: null as string | null, depth: 0 }))
    for (let next = waiting.pop(); next; next = waiting.pop()) {
      const { row, parent, depth } = next
      const id = idOf(row)
      if (placed.has(row)) continue
      placed.add(row)
      // Of two rows with one id, the first has the children.
      if (depthById.has(id)) continue
      parentById.set(id, parent)
      depthById.set(id, depth)
      const own = children.get(id) ?? []
      for (const child of own.toReversed()) waiting.push({ row: child, parent: id, depth: depth + 1 })
    }
  }
  place(children.get(null) ?? [])
  for (const row of rows) if (!depthById.has(idOf(row))) place([row])
  return { rows: [...placed], byId, parentById, depthById }
}
