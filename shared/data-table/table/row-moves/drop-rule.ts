import type { HierarchyMove } from '@quendal/data-table/model/settings/editing-settings'
import type { HierarchyIndex } from '@quendal/data-table/rules/grouping/tree-rows'

export const TOP_LEVEL = '__root__'

export interface HierarchyDrop {
  readonly move: HierarchyMove
  /** Nothing on the top level. */
  readonly targetId: string | null
  readonly position: HierarchyMove['position']
  /** Where the moved row would lie. */
  readonly depth: number
}

interface DropInput {
  readonly index: Pick<HierarchyIndex<unknown>, 'parentById' | 'depthById'>
  /** Ids of the rows, as they stand below one another. */
  readonly shown: readonly string[]
  readonly draggedId: string
  /** The row under the pointer, or `TOP_LEVEL`. */
  readonly overId: string
  /** How far down the row the pointer is, from 0 to 1. */
  readonly share: number
  /** Null is the top level. */
  canContain(rowId: string | null): boolean
}

/** Whether the row is the other one, or lies in it however deep. */
function liesIn({ parentById }: DropInput['index'], id: string, other: string): boolean {
  // A few more steps than there are rows would be a circle.
  for (let [at, left] = [id as string | null, parentById.size]; at !== null && left >= 0; left -= 1) {
    if (at === other) return true
    at = parentById.get(at) ?? null
  }
  return false
}

function positionAt(share: number, takesChild: boolean, takesSibling: boolean): 'before' | 'after' | 'inside' {
  if (!takesSibling) return 'inside'
  if (takesChild && share >= 1 / 3 && share <= 2 / 3) return 'inside'
  return share < 0.5 ? 'before' : 'after'
}

/** The next row with the same parent, before which the moved one lands; null where it becomes the last. */
function nextSibling({ index, shown, draggedId }: DropInput, targetId: string): string | null {
  const { parentById, depthById } = index
  const [parent, depth = 0] = [parentById.get(targetId), depthById.get(targetId)]
  for (const id of shown.slice(shown.indexOf(targetId) + 1)) {
    if (id === draggedId) continue
    if (parentById.get(id) === parent) return id
    if ((depthById.get(id) ?? 0) <= depth) return null
  }
  return null
}

/** Where a dragged row would land; nothing where it can't. A row in its own subtree would be lost with it. */
export function hierarchyDrop(input: DropInput): HierarchyDrop | undefined {
  const { index, draggedId, overId, share, canContain } = input
  if (overId === TOP_LEVEL) {
    const move = { parentId: null, beforeId: null, position: 'root', targetId: null } as const
    return { move, targetId: null, position: 'root', depth: 0 }
  }
  const parentId = index.parentById.get(overId)
  if (parentId === undefined || liesIn(index, overId, draggedId)) return undefined
  const [takesChild, takesSibling] = [canContain(overId), canContain(parentId)]
  if (!takesChild && !takesSibling) return undefined
  const depth = index.depthById.get(overId) ?? 0
  const position = positionAt(share, takesChild, takesSibling)
  if (position === 'inside') {
    const move = { parentId: overId, beforeId: null, position, targetId: overId }
    return { move, targetId: overId, position, depth: depth + 1 }
  }
  const beforeId = position === 'before' ? overId : nextSibling(input, overId)
  return { move: { parentId, beforeId, position, targetId: overId }, targetId: overId, position, depth }
}
