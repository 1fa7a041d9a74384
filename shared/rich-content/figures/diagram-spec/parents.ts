interface Nested {
  readonly id: string
  readonly parentId?: string | undefined
}

/**
 * The group that each box lies in. A group that isn't there counts as none, and so does one that lies in the box itself:
 * whoever walked up from there would never arrive.
 */
export function soundParents(nodes: readonly Nested[]): ReadonlyMap<string, string> {
  const ids = new Set(nodes.map(({ id }) => id))
  const parents = new Map<string, string>()
  for (const { id, parentId } of nodes) if (parentId !== undefined && ids.has(parentId)) parents.set(id, parentId)

  const settled = new Set<string>()
  for (const { id } of nodes) {
    const path = new Set<string>()
    let at: string | undefined = id
    while (at !== undefined && !settled.has(at) && !path.has(at)) {
      path.add(at)
      at = parents.get(at)
    }
    if (at !== undefined && path.has(at)) {
      const around = [...path]
      for (const inCircle of around.slice(around.indexOf(at))) parents.delete(inCircle)
    }
    for (const passed of path) settled.add(passed)
  }
  return parents
}
