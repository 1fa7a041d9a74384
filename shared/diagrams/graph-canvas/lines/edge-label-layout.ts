import type { Size } from '@quendal/diagrams/layouts/graph'
import { sameValue } from '@quendal/diagrams/layouts/node-facts'
import { createListeners } from '@quendal/kit/listeners'
import { sharedContext } from '@quendal/kit/shared-context'
import { useContext, useEffect, useSyncExternalStore } from 'react'
import type { LabelPlacement } from './place-edge-labels'

interface ReportedLabel {
  /** The line's SVG path. */
  readonly path: string
  readonly label: string
}

/** The labels of one canvas, and the places that were found for them. */
export class EdgeLabelLayout {
  readonly #reported = new Map<string, ReportedLabel>()
  #placed: ReadonlyMap<string, LabelPlacement> = new Map()
  #sizes: ReadonlyMap<string, Size> = new Map()
  readonly reports = createListeners('[graph-canvas] a reader of the line labels threw')
  readonly places = createListeners('[graph-canvas] a reader of the labels’ places threw')

  /** Every label that is drawn, in the order of their coming. */
  get reported(): ReadonlyMap<string, ReportedLabel> {
    return this.#reported
  }

  get placed(): ReadonlyMap<string, LabelPlacement> {
    return this.#placed
  }

  /** In units of the canvas. */
  get sizes(): ReadonlyMap<string, Size> {
    return this.#sizes
  }

  /** The answer withdraws it. */
  report(id: string, label: ReportedLabel): () => void {
    this.#reported.set(id, label)
    this.reports.tell()
    return () => {
      if (this.#reported.get(id) !== label) return
      this.#reported.delete(id)
      this.reports.tell()
    }
  }

  setPlaced(placed: ReadonlyMap<string, LabelPlacement>, sizes: ReadonlyMap<string, Size>): void {
    // A label that stays in its place keeps the same object, and isn't drawn again.
    const next = new Map(
      [...placed].map(([id, place]) => {
        const before = this.#placed.get(id)
        return [id, before && sameValue(before, place) ? before : place]
      }),
    )
    const isSame = next.size === this.#placed.size && [...next].every(([id, place]) => this.#placed.get(id) === place)
    this.#sizes = sizes
    if (isSame) return
    this.#placed = next
    this.places.tell()
  }
}

export const EdgeLabelLayoutContext = sharedContext<EdgeLabelLayout | undefined>(
  'quendal.graph-canvas.edge-label-layout',
  undefined,
)

const NO_LABELS = { subscribe: () => () => {}, placed: new Map<string, LabelPlacement>() }

/** Reports a label while it is drawn, and answers its place; null until there is one. */
export function useLabelPlacement(id: string, path: string, text: string | undefined): LabelPlacement | null {
  const layout = useContext(EdgeLabelLayoutContext)
  useEffect(() => {
    if (text) return layout?.report(id, { path, label: text })
  }, [layout, id, path, text])
  return useSyncExternalStore(
    layout?.places.subscribe ?? NO_LABELS.subscribe,
    () => (layout ?? NO_LABELS).placed.get(id) ?? null,
  )
}
