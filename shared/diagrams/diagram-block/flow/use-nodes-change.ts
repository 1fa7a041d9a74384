/*
 * Applies the node changes of the canvas to the diagram's state and tells which of them are to be
 * saved. If someone who can author puts boxes down, the changes are first tried on the arranged
 * nodes, which stand as they are shown, to find out which boxes change groups. The result is then
 * applied to the state's own nodes, and the final places go along for saving.
 */
import type { OnNodesChange } from '@xyflow/react'
import { type RefObject, useCallback } from 'react'
import type { GraphArrangement } from '../../graph-canvas/arrangement/arrangement'
import type { DiagramFlowNode } from '../elements/elements'
import type { SeenDiagram } from './opening-keeper'
import { intoGroups, type NewGroups, regrouped } from './regrouped'
import type { ChangeElements } from './use-diagram-elements'

const NO_GROUPS: NewGroups = new Map()

/** The changes that a person has made: only those are saved, and only once a box is put down. */
function personsChanges(changes: Parameters<OnNodesChange>[0]) {
  // Each step of a drag brings a position with `dragging` set, and only the last comes without it.
  // So during a drag `isMoving` is true while `moved` stays empty: the view is taken over at once,
  // but nothing is saved yet.
  const moves = changes.getByType('position')
  const moved = new Map(
    moves.flatMap(({ id, position, dragging }) => (position && !dragging ? [[id, position] as const] : [])),
  )
  const isResized = changes.getByType('dimensions').some(({ setAttributes, resizing }) => setAttributes && !resizing)
  return {
    isMoving: moves.length > 0,
    moved,
    saves: moved.size > 0 || isResized || changes.getByType('remove').length > 0,
  }
}

interface ChangedNodes {
  readonly canAuthor: boolean
  readonly change: ChangeElements
  takeOver(): void
  readonly arranged: RefObject<GraphArrangement | undefined>
  readonly seen: RefObject<SeenDiagram | undefined>
}

/** Takes the canvas's changes into the diagram. A box that is put down on a group then belongs to it. */
export function useNodesChange({ canAuthor, change, takeOver, arranged, seen }: ChangedNodes): OnNodesChange {
  return useCallback(
    (changes) => {
      const { isMoving, moved, saves } = personsChanges(changes)
      if (isMoving) takeOver()
      let groups = NO_GROUPS
      const { current: placed } = arranged
      if (canAuthor && placed && moved.size > 0) {
        // The changes go to a copy of the array, as the arranged nodes belong to the arrangement.
        const after = changes.applyTo([...placed.nodes])
        groups = regrouped(after, seen.current?.edges ?? [], new Set(moved.keys()), placed.folded)
        // React Flow counts a child's position from its parent, so a box that changes groups needs
        // other numbers for the same spot. They replace the dropped position before it is kept and
        // saved.
        for (const [id, { position }] of groups) moved.set(id, position)
        if (groups.size > 0) placed.keepPlaces(Object.fromEntries(moved))
      }
      change((now) => ({ nodes: intoGroups(changes.applyTo([...now.nodes]) as DiagramFlowNode[], groups) }), {
        saves,
        moved,
      })
    },
    [change, takeOver, canAuthor, arranged, seen],
  )
}
