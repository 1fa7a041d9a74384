import { globalSlot } from '@quendal/kit/global-slot'
import { createStore, type Store } from '@quendal/kit/listeners'
import { sharedContext } from '@quendal/kit/shared-context'
import { useContext, useSyncExternalStore } from 'react'

/** An edit that has not landed yet, or that met another one. */
export interface EditMark {
  readonly state: 'pending' | 'pending_remove' | 'conflict' | 'rolled_back'
  /** The run that makes the edit is being stopped. */
  readonly stopping?: boolean
  readonly label?: string
  /** Who made the other edit. */
  readonly actor?: { readonly id: string; readonly label?: string }
}

/** The marks of one canvas, by the id of the box or line. */
interface EditMarks {
  readonly nodes: ReadonlyMap<string, EditMark>
  readonly edges: ReadonlyMap<string, EditMark>
  /** These two are kept for those who write the marks. Nothing on the canvas shows them. */
  readonly lost: readonly unknown[]
  readonly closed: readonly unknown[]
}

const NO_MARKS: EditMarks = { nodes: new Map(), edges: new Map(), lost: [], closed: [] }

/** Stands for the canvas where there is none. */
const NO_CANVAS = {}

/** The object that tells a canvas from all others, whatever object that is. */
export const CanvasStoreContext = sharedContext<object>('quendal.graph-canvas.store-context', NO_CANVAS)

/** The marks of the canvas that this object stands for. */
export function editMarksStore(canvasStore: object): Store<EditMarks> {
  const stores = globalSlot('quendal.graph-canvas.op-marks', () => new WeakMap<object, Store<EditMarks>>())
  const store = stores.get(canvasStore) ?? createStore(NO_MARKS, '[graph-canvas] a reader of an edit mark threw')
  stores.set(canvasStore, store)
  return store
}

/** The mark of that box or line, if it has one. Only who shows a mark that changes is drawn again. */
export function useEditMark(kind: 'node' | 'edge', id: string): EditMark | undefined {
  const store = editMarksStore(useContext(CanvasStoreContext))
  return useSyncExternalStore(store.subscribe, () => store.get()[kind === 'node' ? 'nodes' : 'edges'].get(id))
}

interface MarkLook {
  readonly color: string
  readonly phase: 'pending' | 'landed' | 'rejected'
}

export const MARK_LOOKS: Readonly<Record<EditMark['state'], MarkLook>> = {
  pending: { color: 'hsl(var(--primary))', phase: 'pending' },
  pending_remove: { color: 'hsl(var(--destructive))', phase: 'pending' },
  conflict: { color: 'hsl(var(--warning))', phase: 'landed' },
  rolled_back: { color: 'hsl(var(--destructive))', phase: 'rejected' },
}

/** What the mark says in words, where it says anything. */
export function editMarkLabel({ state, stopping }: EditMark): string | undefined {
  if (state === 'conflict') return 'Kept your edit'
  if (state === 'rolled_back') return 'Not kept'
  return stopping ? 'Stopping…' : undefined
}
