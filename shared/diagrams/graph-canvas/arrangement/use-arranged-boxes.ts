import type { Size } from '@quendal/diagrams/layouts/graph'
import { isArrangementPreset } from '@quendal/diagrams/layouts/presets'
import { isOneColumnFrame } from '@quendal/diagrams/layouts/viewports'
import { ownValue } from '@quendal/kit/own-value'
import type { Node } from '@xyflow/react'
import { useMemo, useRef, useState } from 'react'
import { BOXES_AT_ONCE } from '../canvas/settings'
import type { NodeDensity } from '../names/density'
import type { MeasuredFrame } from '../view/frame'
import type { GraphArrangementOptions } from './arrangement'
import { firstPlaces } from './first-places'
import { createPlacer } from './place-nodes'
import type { ArrangementRecord } from './record'
import { arrangeByPreset, type LayoutResult, resultOf } from './run-layout'
import { seenGraph } from './seen-graph'
import { isSized, type Sizing } from './sizes'
import type { BoxMoves } from './use-box-moves'
import { useFrozenValue } from './use-frozen-value'
import { useLayout } from './use-layout'

interface BoxesOf {
  readonly options: GraphArrangementOptions
  readonly arrangement: string
  readonly density: NodeDensity
  readonly sizing: Sizing
  readonly moves: BoxMoves
  readonly folded: readonly string[]
  readonly frame: MeasuredFrame | undefined
  /** Sizes that boxes report still count. */
  readonly isOpening: boolean
  /** The places that the person has given to boxes. */
  readonly kept: ArrangementRecord['places'][string]
}

interface ArrangedBoxes {
  readonly nodes: readonly Node[]
  /** Whether a layout makes this arrangement. */
  readonly runs: boolean
  readonly isArranged: boolean
  /** Whether one has answered before. */
  readonly hasPlaces: boolean
  readonly picture: unknown
  /** The size that boxes count with. */
  readonly box: Size
  /** These texts tell one graph from another, and one run of a layout from another. */
  readonly graphKey: string
  readonly foldsKey: string
  readonly runKey: string
}

export const foldsKeyOf = (folded: readonly string[]): string => JSON.stringify(folded.toSorted())

/** Puts boxes where the person has put them, or else where a layout puts them. */
export function useArrangedBoxes(given: BoxesOf): ArrangedBoxes {
  const { options, arrangement, density, sizing, moves, folded, frame, isOpening, kept } = given
  const { nodes, edges, own, storeKey, arrange, arrangeOwn } = options
  const runs = arrangement === own.id ? Boolean(arrangeOwn && arrange) : isArrangementPreset(arrangement)
  const graphKey = useMemo(
    () => JSON.stringify([nodes.map(({ id }) => id), edges.map(({ source, target }) => [source, target])]),
    [nodes, edges],
  )
  const foldsKey = foldsKeyOf(folded)
  // biome-ignore lint/correctness/useExhaustiveDependencies: Only another graph and other folds leave other boxes.
  const seenIds = useMemo(
    () => new Set(seenGraph(nodes, edges, folded, options.foldsAlong).nodes.map(({ id }) => id)),
    [graphKey, foldsKey],
  )
  // Boxes of folded branches aren't drawn, and so not measured either.
  const shown = nodes.filter(({ id, hidden }) => !hidden && seenIds.has(id))
  const isMeasured = shown.every((node) => isSized(node, moves.measured, options.sizeOf))
  const layoutKey = JSON.stringify([arrangement, density, graphKey, foldsKey, frame, isMeasured])
  const box = useFrozenValue(layoutKey, sizing.typical, isOpening)
  const runKey = JSON.stringify([layoutKey, box])

  const countEvent = useEventCount(JSON.stringify([storeKey, arrangement, density, foldsKey, frame, box]), isOpening)
  const runLayout = async (signal: AbortSignal): Promise<LayoutResult> => {
    const layoutEvent = countEvent()
    const seen = seenGraph(nodes, edges, folded, options.foldsAlong)
    const sized = seen.nodes.map((node) => ({ ...node, measured: sizing.sizeOf(node) }))
    if (!arrange)
      return arrangeByPreset(sized, seen.edges, { preset: arrangement, frame, ports: options.ports, signal })
    const oneColumn = frame !== undefined && isOneColumnFrame(frame.w, box.width)
    const facts = { density, frame, oneColumn, box, folded, layoutEvent, signal }
    return resultOf(await arrange(sized, seen.edges, arrangement, facts))
  }
  // Until the canvas has measured its last boxes, a layout would only be in the way of the one that knows their sizes.
  // Later ones wait for the sizes of boxes that have come, or what a person has pressed would move twice.
  const [hasAnswered, setAnswered] = useState(false)
  const isReady = isMeasured || (!hasAnswered && lastBoxes(shown).some(({ id }) => moves.measured.has(id)))
  const layout = useLayout({
    runKey: runs && isReady ? runKey : undefined,
    storeKey,
    nodes,
    run: runLayout,
    onError: options.onError,
  })
  if (layout.result && !hasAnswered) setAnswered(true)
  const result = runs ? layout.result : undefined
  // biome-ignore lint/correctness/useExhaustiveDependencies: Only another graph has other places.
  const first = useMemo(
    () => (runs ? firstPlaces(nodes, edges, arrangement, sizing, result?.places) : undefined),
    [runs, graphKey, arrangement, result],
  )

  const moved = moves.movedIn(JSON.stringify([storeKey, arrangement, density]))
  const [place] = useState(createPlacer)
  return {
    nodes: place(nodes, (node) => ({
      position:
        moved.places.get(node.id) ?? ownValue(kept, node.id) ?? result?.places.get(node.id) ?? first?.get(node.id),
      size: sizing.chipOf(node) ?? moved.resized.get(node.id) ?? result?.sizes.get(node.id),
      measured: moves.measured.get(node.id),
    })),
    runs,
    isArranged: !runs || (isReady && layout.isArranged),
    hasPlaces: result !== undefined,
    picture: result?.picture,
    box,
    graphKey,
    foldsKey,
    runKey,
  }
}

/** Those that the canvas draws last, where it draws boxes in steps. */
const lastBoxes = (nodes: readonly Node[]) =>
  nodes.slice(Math.floor((nodes.length - 1) / BOXES_AT_ONCE) * BOXES_AT_ONCE)

/** Counts what a layout answers to. While a graph opens, that is each run. */
function useEventCount(key: string, isOpening: boolean): () => number {
  const events = useRef({ count: 0, key: '' })
  return () => {
    const { current } = events
    const count = isOpening || current.key !== key ? current.count + 1 : current.count
    events.current = { count, key }
    return count
  }
}
