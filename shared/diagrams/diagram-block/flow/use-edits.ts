/*
 * Offers the edits that menus and panels call: adding, copying, renaming and removing. Those that
 * alter the diagram go through `change` and ask for saving, while `renameNode` only has a name
 * asked for, and `rename` takes the answer. The returned object is memoized on a ref and reads the
 * diagram and the callbacks through it when an edit is made, so it needn't be rebuilt for each new
 * diagram.
 */
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { type DiagramSpec, normalizeDiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { useMemo } from 'react'
import type { GraphVerbs } from '../../graph-canvas/menus/menu'
import type { Point } from '../../layouts/graph'
import { duplicateNode } from '../elements/duplicate-node'
import type { DiagramFlowNode } from '../elements/elements'
import { diagramToFlowNodes } from '../elements/to-flow'
import type { InfoEdits } from './info-behaviour'
import type { ChangeElements, DiagramElements } from './use-diagram-elements'

interface EditedDiagram {
  readonly diagram: DiagramSpec
  readonly change: ChangeElements
  /** Else an arrangement would put new boxes elsewhere. */
  keepPlaces(places: Readonly<Record<string, Point>>): void
  askName(node: DiagramFlowNode): void
}

interface DiagramEdits {
  readonly verbs: GraphVerbs
  readonly info: InfoEdits
  addBox(at: Point): void
  rename(id: string, label: string): void
}

const SAVES = { saves: true } as const
const NOTE = { nodeType: 'info.note', width: 200, height: 100 }
const FRAME = { nodeType: 'info.frame', width: 360, height: 240 }

/** What lies in a group goes with it, or it would hang from nothing. */
export function withoutBox(id: string, { nodes, edges }: DiagramElements): DiagramElements {
  // One pass is enough because of the order of the boxes. With `b` in `a` and `c` in `b`, removing
  // `a` adds `b` and then `c`. Were `c` listed before `b`, it would be passed over and left
  // without its parent.
  const gone = new Set([id])
  // Each group stands before what lies in it.
  for (const node of nodes) if (node.parentId !== undefined && gone.has(node.parentId)) gone.add(node.id)
  // A line goes as soon as one of its ends is gone, also when that end only lay within the removed
  // group.
  return {
    nodes: nodes.filter((node) => !gone.has(node.id)),
    edges: edges.filter(({ source, target }) => !gone.has(source) && !gone.has(target)),
  }
}

/** What people do to a diagram beside moving, connecting and deleting, which the canvas does by itself. */
export function useEdits(edited: EditedDiagram): DiagramEdits {
  const latest = useLatestRef(edited)
  return useMemo(() => {
    // Looked up at each call, so the memoized verbs use the `change` of the latest render.
    const change: ChangeElements = (make, options) => latest.current.change(make, options)

    /** Answers the new box, as one of the diagram's text would be drawn. */
    function add(source: Readonly<Record<string, unknown>>, position: Point): DiagramFlowNode | undefined {
      const { diagram } = latest.current
      const id = `n-${crypto.randomUUID().slice(0, 8)}`
      // The new box is normalized as the only one of a diagram that is otherwise the same, so it
      // gets what a box from the text would get. The lines are left out, as their ends aren't
      // there.
      const alone = normalizeDiagramSpec({ ...diagram, nodes: [{ ...source, id, position }], edges: [] })
      const [node] = diagramToFlowNodes(alone, { editing: true })
      // Normalizing may leave no box. Then no place is kept, nothing is saved and no name is asked
      // for.
      if (!node) return undefined
      latest.current.keepPlaces({ [id]: position })
      change(({ nodes }) => ({ nodes: [...nodes, node] }), SAVES)
      return node
    }
    const remove = (id: string) => change((elements) => withoutBox(id, elements), SAVES)
    // The given keys are laid over the box's data, so renaming passes only `label` and leaves the
    // rest. An unknown id changes no box, but still asks for saving.
    const withData = (id: string, data: Readonly<Record<string, unknown>>) =>
      change(
        ({ nodes }) => ({
          nodes: nodes.map((node) => (node.id === id ? { ...node, data: { ...node.data, ...data } } : node)),
        }),
        SAVES,
      )
    return {
      info: { change: withData, remove },
      rename: (id, label) => withData(id, { label }),
      addBox(at) {
        const node = add({ label: 'New box' }, at)
        if (node) latest.current.askName(node)
      },
      verbs: {
        renameNode: (node) => latest.current.askName(node as DiagramFlowNode),
        duplicateNode(node) {
          // The copy is made within the change, since it needs the newest boxes. Its id and place
          // are known only then, so its place is kept here too and not before the call.
          change(({ nodes }) => {
            const { copy, nodes: all } = duplicateNode(node as DiagramFlowNode, nodes)
            latest.current.keepPlaces({ [copy.id]: copy.position })
            return { nodes: all }
          }, SAVES)
        },
        removeNode: ({ id }) => remove(id),
        removeEdge: ({ id }) => change(({ edges }) => ({ edges: edges.filter((edge) => edge.id !== id) }), SAVES),
        addNote: (at) => void add(NOTE, at),
        addFrame: (at) => void add(FRAME, at),
      },
    }
  }, [latest])
}
