import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { Size } from '@quendal/diagrams/layouts/graph'
import { createStore, type Store } from '@quendal/kit/listeners'
import { useReactFlow, useReactFlowStoreApi, useViewportStore, type Viewport } from '@xyflow/react'
import { useContext, useEffect, useSyncExternalStore } from 'react'
import { ViewMovesContext } from '../canvas/moves'

interface FitMemory {
  readonly before: Viewport
  readonly fitted: Viewport
}

const BACK_MS = 300
const LOOK_AGAIN_MS = 60
/** A host's own fit that never comes to rest counts as done by then. */
const LONGEST_FIT_MS = 2000

/** One canvas can have several buttons that fit it. */
const memories = new WeakMap<object, Store<FitMemory | undefined>>()

function memoryOf(canvas: object): Store<FitMemory | undefined> {
  const memory =
    memories.get(canvas) ?? createStore<FitMemory | undefined>(undefined, '[graph-canvas] a fit button threw')
  memories.set(canvas, memory)
  return memory
}

const sizeOf = ({ width, height }: Size) => `${width} ${height}`

const isSame = (one: Viewport, other: Viewport) => one.x === other.x && one.y === other.y && one.zoom === other.zoom

/** Fits the graph, and then leads back to the view before, as long as nobody has moved the view since. */
export function useFitToggle(fitGraph: () => unknown): {
  press(): Promise<void>
  readonly fitted: boolean
  readonly label: string
} {
  const flow = useReactFlow()
  const moves = useContext(ViewMovesContext)
  const { viewportStore } = useReactFlowStoreApi()
  const memory = memoryOf(viewportStore)
  const isFitted = () => {
    const known = memory.get()
    return known !== undefined && isSame(known.fitted, flow.getViewport()) && !isSame(known.before, known.fitted)
  }
  const fitted = useSyncExternalStore((listener) => {
    const stops = [memory.subscribe(listener), viewportStore.subscribe(listener)]
    return () => {
      for (const stop of stops) stop()
    }
  }, isFitted)

  const sizeNow = () => sizeOf(viewportStore.getState())

  async function fitFrom(before: Viewport): Promise<void> {
    const size = sizeNow()
    const answer = fitGraph()
    if (answer instanceof Promise) await answer
    else await rest(() => flow.getViewport())
    // The window's edge was being dragged.
    if (sizeNow() !== size) return fitFrom(before)
    memory.set({ before, fitted: flow.getViewport() })
  }

  async function press(): Promise<void> {
    moves?.mark()
    const known = memory.get()
    if (known && isFitted()) {
      memory.set(undefined)
      await flow.setViewport(known.before, { duration: BACK_MS })
      return
    }
    await fitFrom(flow.getViewport())
  }

  // In full screen, or a window of another size, a fitted graph is to be fitted still.
  const size = useViewportStore(sizeOf)
  const latest = useLatestRef(() => {
    const known = memory.get()
    if (known && isFitted()) void fitFrom(known.before)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: Another size asks for another fit.
  useEffect(() => latest.current(), [size])
  return { press, fitted, label: fitted ? 'Back to the view before' : 'Fit to screen' }
}

/** Waits until the view no longer changes. */
async function rest(look: () => Viewport): Promise<void> {
  const end = performance.now() + LONGEST_FIT_MS
  for (let last = look(); performance.now() < end; last = look()) {
    await new Promise((resolve) => setTimeout(resolve, LOOK_AGAIN_MS))
    if (isSame(last, look())) return
  }
}
