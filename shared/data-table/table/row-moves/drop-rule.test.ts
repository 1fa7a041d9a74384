/*
 * Runs `hierarchyDrop` over one small tree in which each id is its own row. A case names the
 * dragged row, the row under the pointer and the share of its height, and the landing is squeezed
 * into one line of text to compare; `undefined` stands for a refused drop.
 */
import { treeRows } from '@quendal/data-table/rules/grouping/tree-rows'
import { expect, test } from 'vitest'
import { hierarchyDrop, TOP_LEVEL } from './drop-rule'

// a ( b ( c ) d ) e
const PARENTS: Readonly<Record<string, string | null>> = { a: null, b: 'a', c: 'b', d: 'a', e: null }
const index = treeRows(Object.keys(PARENTS), String, (id) => PARENTS[id])
const [ANY, LEAVES, LOCKED] = ['', 'leaves only', 'no one']

const dropOf = (dragged: string, over: string, share: number, rule = ANY) => {
  // `LEAVES` goes by the order of letters: `a` and `b` may take children, `c`, `d` and `e` may
  // not, and the top level still may. `LOCKED` refuses the top level too.
  const canContain = (id: string | null) => rule !== LOCKED && (rule !== LEAVES || id === null || id < 'c')
  const shown = [...index.rows]
  const drop = hierarchyDrop({ index, shown, draggedId: dragged, overId: over, share, canContain })
  return (
    drop && `${drop.position} ${drop.targetId}: in ${drop.move.parentId} before ${drop.move.beforeId}, ${drop.depth}`
  )
}

// At 0.9 over `b`, the search for the next sibling passes `c`, which is a child of `b`, and stops
// at `d`.
test.for<[dragged: string, over: string, share: number, landsAt: string | undefined, rule?: string]>([
  ['e', 'b', 0.2, 'before b: in a before b, 1'],
  ['e', 'b', 0.5, 'inside b: in b before null, 2'],
  // Its own children aren't its siblings.
  ['e', 'b', 0.9, 'after b: in a before d, 1'],
  ['e', 'd', 0.9, 'after d: in a before null, 1'],
  // The dragged row is never the one to land before.
  ['d', 'b', 0.9, 'after b: in a before null, 1'],
  ['c', 'a', 0.9, 'after a: in null before e, 0'],
  ['c', TOP_LEVEL, 0, 'root null: in null before null, 0'],
  ['e', 'd', 0.5, 'after d: in a before null, 1', LEAVES],
  ['e', 'd', 0.4, 'before d: in a before d, 1', LEAVES],
  ['e', 'b', 0.5, undefined, LOCKED],
  ['a', 'a', 0.5, undefined],
  ['a', 'c', 0.1, undefined],
  ['b', 'c', 0.5, undefined],
  ['a', 'gone', 0.5, undefined],
])('%s over %s at %d lands %s', ([dragged, over, share, landsAt, rule]) => {
  expect(dropOf(dragged, over, share, rule)).toBe(landsAt)
})
