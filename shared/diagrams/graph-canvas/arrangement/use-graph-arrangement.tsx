/*
 * Runs the whole arrangement in one hook. The record and the host's options give arrangement,
 * folds and density; from these come the sizes, the typical box and a text key that tells one
 * layout run from another. The layout's answer is then joined with kept and dragged places into
 * the drawn boxes, which the view frames. Callbacks that are called after a drawing read the
 * newest boxes and place key through `latest`, and a person's changes return by way of the record.
 */
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { isArrangementPreset } from '@quendal/diagrams/layouts/presets'
import { isOneColumnFrame } from '@quendal/diagrams/layouts/viewports'
import { ownValue } from '@quendal/kit/own-key'
import { useLayoutEffect, useMemo, useRef, useState } from 'react'
import type { FoldControls } from '../folds/fold-controls'
import type { NodeDensity } from '../names/density'
import { measureFrame } from '../view/frame'
import { OpeningView } from '../view/opening-view'
import { useMeasuredFrame } from '../view/use-measured-frame'
import { useOpeningView } from '../view/use-opening-view'
import { arrangeGroup } from './arrange-group'
import type { GraphArrangement, GraphArrangementOptions } from './arrangement'
import { choosing, choosingDensity, folding, forgettingPlaces, looking, placing } from './changes'
import { firstPlaces } from './first-places'
import { createPlacer } from './place-nodes'
import { placesKey } from './read-record'
import { arrangeByPreset, type LayoutResult, resultOf } from './run-layout'
import { seenGraph } from './seen-graph'
import { automaticDensity, type BoxFacts, isSized, medianCard, namesOf, sizingFor } from './sizes'
import { useBoxMoves } from './use-box-moves'
import { useLayout } from './use-layout'
import { useArrangementRecord } from './use-record'
import { useRestingValue } from './use-resting-value'

const NO_FOLDS: readonly string[] = []
const NO_PLACES = {}

/** Decides where each box of a graph stands, and how the graph is looked at, and keeps what a person changes of it. */
export function useGraphArrangement(options: GraphArrangementOptions): GraphArrangement {
  const { nodes, edges, own, storeKey, opening, minZoom = 0.05, folds, nameOf, sizeOf, arrange } = options
  // Also tests what is read from the store, so a kept arrangement that is neither the host's own
  // nor a preset falls back to the default.
  const isOffered = (id: string) => id === own.id || isArrangementPreset(id)
  const defaultArrangement = options.defaultArrangement ?? own.id
  const { record, change } = useArrangementRecord({ store: options.store, storeKey, isOffered, defaultArrangement })
  const arrangement = options.arrangement ?? record.arrangement
  // biome-ignore lint/correctness/useExhaustiveDependencies: Each graph is asked once for its first folds.
  const firstFolds = useMemo(() => folds?.initial() ?? NO_FOLDS, [storeKey])
  const folded = folds ? (record.collapsed ?? firstFolds) : NO_FOLDS
  const { frame, retake } = useMeasuredFrame(options.frameOf, measureFrame)

  const shownDensity = useRef<NodeDensity>('cards')
  const moves = useBoxMoves({
    density: shownDensity,
    onNodesChange: options.onNodesChange,
    // `latest` is declared further down, which works because this is called after the hook has run
    // through. It gives the key that holds when the box is put down.
    onPlaced: (places) => change(placing(latest.current.keptUnder, places)),
  })
  // Takes the sizes of cards, not the last measured ones. While names show, boxes are measured as
  // chips, and an automatic density chosen by those could undo itself.
  const facts: BoxFacts = { measured: moves.cards, sizeOf, nameOf }
  // biome-ignore lint/correctness/useExhaustiveDependencies: Functions that the host makes anew change nothing.
  const automatic = useMemo(
    () =>
      options.frameOf && !frame ? 'cards' : automaticDensity(namesOf(nodes, facts), medianCard(nodes, facts), frame),
    [nodes, moves.cards, frame],
  )
  // The host's density comes first, then what the person chose, then the host's opening one, then
  // the automatic one. Without `nameOf` there are no names to show, so cards stay.
  const density = options.density ?? (nameOf ? (record.density ?? options.openDensity ?? automatic) : 'cards')
  useLayoutEffect(() => {
    shownDensity.current = density
  })

  const [view] = useState(() => {
    const first = new OpeningView()
    // The second value is false only where the host gives no `opening` and its own arrangement
    // shows.
    first.start(opening && record.viewport, opening !== undefined || arrangement !== own.id)
    return first
  })
  const isOpening = view.isOpening(opening)
  // The host's own arrangement needs both `arrangeOwn` and `arrange`. So where `runLayout` finds
  // no `arrange`, the arrangement is a preset.
  const runs = arrangement === own.id ? Boolean(options.arrangeOwn && arrange) : isArrangementPreset(arrangement)
  // Made of ids and line ends, so new lists with the same content start no layout. Boxes a and b
  // with a line between them give `[["a","b"],[["a","b"]]]`.
  const graphKey = JSON.stringify([nodes.map(({ id }) => id), edges.map(({ source, target }) => [source, target])])
  // Sorted, so that the order in which boxes were folded makes no other key.
  const foldsKey = JSON.stringify(folded.toSorted())
  const isMeasured = nodes.every((node) => node.hidden || isSized(node, moves.measured, sizeOf))
  // `isMeasured` is part of the key, so a layout that ran on guessed sizes is followed by another
  // once all are known.
  const layoutKey = JSON.stringify([arrangement, density, graphKey, foldsKey, frame, isMeasured])
  const sizing = sizingFor(nodes, density, options.uniformChips ?? false, facts)
  const box = useRestingValue(layoutKey, sizing.typical, isOpening)
  const runKey = JSON.stringify([layoutKey, box])

  const layoutEvents = useRef({ count: 0, key: '' })
  const runLayout = async (signal: AbortSignal): Promise<LayoutResult> => {
    // Leaves out the graph and whether it is measured: a run that only these bring about answers
    // to no new event.
    const eventKey = JSON.stringify([storeKey, arrangement, density, foldsKey, frame, box])
    const { current: events } = layoutEvents
    // The first run makes 1, as the key starts empty. After the opening, a run for one more box
    // stays at 1 if the rest is the same, and a change of density makes 2.
    if (isOpening || events.key !== eventKey) events.count += 1
    events.key = eventKey
    const seen = seenGraph(nodes, edges, folded, options.foldsAlong)
    // Writes the counted size over the measured one, so that a layout for names already reckons
    // with chips while cards are still drawn.
    const sized = seen.nodes.map((node) => ({ ...node, measured: sizing.sizeOf(node) }))
    const oneColumn = frame !== undefined && isOneColumnFrame(frame.w, box.width)
    const layoutFacts = { density, frame, oneColumn, box, folded, layoutEvent: events.count, signal }
    // A host's `arrange` is asked for presets too, not just for its own arrangement.
    return arrange
      ? resultOf(await arrange(sized, seen.edges, arrangement, layoutFacts))
      : arrangeByPreset(sized, seen.edges, { preset: arrangement, frame, ports: options.ports, signal })
  }
  // Until the canvas has measured its first boxes, a layout would only be in the way of the one that knows their sizes.
  const isReady = isMeasured || moves.measured.size > 0
  const layout = useLayout({
    runKey: runs && isReady ? runKey : undefined,
    storeKey,
    run: runLayout,
    // Looks at the boxes of the newest drawing, as some may have gone since the layout began.
    hasNode: (id) => latest.current.nodes.some((node) => node.id === id),
    onError: options.onError,
  })
  // Where no layout runs, the boxes count as arranged at once.
  const arranged = !runs || (isReady && layout.isArranged)
  // Keeps the answer of an earlier layout away from an arrangement that runs none.
  const result = runs ? layout.result : undefined
  // biome-ignore lint/correctness/useExhaustiveDependencies: Only another graph has other places.
  const first = useMemo(
    () => (runs ? firstPlaces(nodes, edges, arrangement, sizing, result?.places) : undefined),
    [runs, graphKey, arrangement, result],
  )

  const keptUnder = placesKey(arrangement, density)
  // A kept place wins over the layout's, and a dragged one over both.
  const kept = record.places[keptUnder] ?? NO_PLACES
  // The key holds the density too, so sizes given to groups among cards don't carry over to names.
  const moved = moves.movedIn(JSON.stringify([storeKey, keptUnder]))
  const [place] = useState(createPlacer)
  const placed = nodes.map((node) =>
    place(node, {
      position:
        moved.places.get(node.id) ?? ownValue(kept, node.id) ?? result?.places.get(node.id) ?? first?.get(node.id),
      size: sizing.chipOf(node) ?? moved.resized.get(node.id) ?? result?.sizes.get(node.id),
      measured: moves.measured.get(node.id),
    }),
  )
  const latest = useLatestRef({ nodes: placed, keptUnder })

  const { frame: frameGraph, ...viewing } = useOpeningView({
    view,
    storeKey,
    opening,
    minZoom,
    arrangement,
    density,
    runs,
    isArranged: arranged,
    hasPlaces: result !== undefined,
    graphKey,
    runKey,
    foldsKey,
    frame,
    hasFrame: options.frameOf !== undefined,
    box,
    kept: record.viewport,
    keep: (viewport) => change(looking(viewport)),
    retakeFrame: retake,
    seen() {
      const seen = seenGraph(placed, edges, folded, options.foldsAlong)
      // Only outermost boxes are handed on: positions within a group count from that group.
      const boxes = seen.nodes.filter(({ parentId, hidden }) => !parentId && !hidden)
      return { boxes: boxes.map(({ id, position }) => ({ id, ...position })), edges: seen.edges }
    },
  })

  const arrangeTo = (id: string) => {
    if (id === arrangement || !isOffered(id)) return
    view.personActs()
    change(choosing(id))
  }
  // The view is told first, so that it knows to fit again before the change brings on a layout.
  const setDensity = (value: NodeDensity) => {
    if (value === density) return
    view.personActs()
    view.fitAfterLayout()
    change(choosingDensity(value))
  }
  const resetLayout = async () => {
    const { confirmReset } = options
    if (confirmReset && !(await confirmReset())) return
    view.personActs()
    moves.forgetPlaces()
    change(forgettingPlaces(confirmReset ? undefined : keptUnder))
    // Another arrangement brings its own places, so the graph is framed here only where the
    // arrangement stays.
    if (confirmReset && arrangement !== defaultArrangement) change(choosing(defaultArrangement))
    else frameGraph()
  }

  const [foldControls, onFoldControls] = useState<FoldControls>()

  return {
    ...viewing,
    arrangement,
    nodes: placed,
    arranged,
    onNodesChange: moves.onNodesChange,
    arrangeTo,
    resetLayout,
    minZoom,
    density,
    setDensity,
    // The density switch needs `nameOf`, and the fold tools need both `folds` and controls that
    // have been handed in.
    group: (extras) =>
      arrangeGroup({
        ...extras,
        arrangement,
        own: [own],
        onArrange: arrangeTo,
        onReset: resetLayout,
        ...(nameOf && { density: { value: density, onChange: setDensity } }),
        ...(folds &&
          foldControls && {
            fold: {
              onExpandAll: foldControls.expandAll,
              onCollapseAll: foldControls.collapseAll,
              onShowLevels: foldControls.showLevels,
              levelCount: foldControls.levelCount,
            },
          }),
      }),
    fit: () => frameGraph({ kind: 'fit' }),
    // Written under the key of this drawing, just like places of boxes put down.
    keepPlaces: (places) => change(placing(keptUnder, new Map(Object.entries(places)))),
    picture: result?.picture,
    frame,
    box,
    folded,
    onFoldedChange(next) {
      view.personActs()
      // Without a layout there is nothing to wait for, so no fit is asked for that a later one
      // would carry out.
      if (runs) view.fitAfterLayout()
      change(folding(folded, next))
    },
    onFoldControls,
  }
}
