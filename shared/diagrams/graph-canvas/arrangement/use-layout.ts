import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { Point, Size } from '@quendal/diagrams/layouts/graph'
import { isPoint } from '@quendal/rich-content/figures/diagram-spec'
import { useEffect, useState } from 'react'
import type { ById, LayoutResult } from './run-layout'

interface ArrangedGraph {
  readonly places: ReadonlyMap<string, Point>
  readonly sizes: ReadonlyMap<string, Size>
  readonly picture?: unknown
}

interface LayoutRun {
  /** Another key is another run. Nothing runs without one. */
  readonly runKey: string | undefined
  readonly storeKey: string | undefined
  run(signal: AbortSignal): Promise<LayoutResult>
  readonly nodes: readonly { readonly id: string }[]
  onError?(failure: unknown): void
}

interface Finished extends ArrangedGraph {
  readonly runKey: string
  readonly storeKey: string | undefined
}

const mapOf = <Value>(given: ById<Value> = {}): ReadonlyMap<string, Value> =>
  given instanceof Map ? given : new Map(Object.entries(given))

const NONE: ReadonlyMap<string, never> = new Map<string, never>()

const placesOf = (finished: Finished | undefined, storeKey: string | undefined) =>
  finished?.storeKey === storeKey ? (finished?.places ?? NONE) : NONE

/** Arranges a graph once for each key. Until a newer result comes, the last one stays. */
export function useLayout({ runKey, storeKey, nodes, run, onError }: LayoutRun): {
  readonly result: ArrangedGraph | undefined
  readonly isArranged: boolean
} {
  const [finished, setFinished] = useState<Finished>()
  const latest = useLatestRef({ nodes, run, onError })
  useEffect(() => {
    if (runKey === undefined) return
    const controller = new AbortController()
    const { signal } = controller
    // A layout that throws at once fails like one that fails later.
    Promise.try(() => latest.current.run(signal)).then(
      ({ places, sizes, picture }) => {
        if (signal.aborted) return
        const ids = new Set(latest.current.nodes.map(({ id }) => id))
        setFinished((last) => ({
          runKey,
          storeKey,
          // Folded boxes aren't arranged. They come back where they were.
          places: new Map([
            ...[...placesOf(last, storeKey)].filter(([id]) => ids.has(id)),
            ...[...mapOf(places)].filter(([, place]) => isPoint(place)),
          ]),
          sizes: mapOf(sizes),
          picture,
        }))
      },
      (failure) => {
        if (signal.aborted) return
        latest.current.onError?.(failure)
        // The graph stays as it is, and is shown so.
        setFinished((last) => ({
          ...last,
          runKey,
          storeKey,
          places: placesOf(last, storeKey),
          sizes: last?.sizes ?? NONE,
        }))
      },
    )
    return () => controller.abort()
  }, [runKey, storeKey, latest])
  return {
    result: finished?.storeKey === storeKey ? finished : undefined,
    isArranged: runKey === undefined || (finished?.runKey === runKey && finished.storeKey === storeKey),
  }
}
