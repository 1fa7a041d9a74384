/*
 * Joins the record, folds, frame and sizes into the boxes that are drawn and the view onto them.
 * What a person changes goes through `change` into the record and comes back with a later drawing,
 * from which arrangement, density and places are read again. The view is one lasting object, and
 * is told of a person's act before the record changes. Layouts run inside `useArrangedBoxes`,
 * whose answer the view then gets.
 */
import { isArrangementPreset } from '@quendal/diagrams/layouts/presets'
import { useMemo, useState } from 'react'
import type { FoldControls } from '../folds/fold-controls'
import type { NodeDensity } from '../names/density'
import { measureFrame } from '../view/frame'
import { OpeningView } from '../view/opening-view'
import { useMeasuredFrame } from '../view/use-measured-frame'
import { useOpeningView } from '../view/use-opening-view'
import { arrangeGroup } from './arrange-group'
import type { GraphArrangement, GraphArrangementOptions } from './arrangement'
import { choosing, choosingDensity, folding, forgettingPlaces, looking, placing } from './changes'
import { withSoundPlaces } from './place-nodes'
import { seenGraph } from './seen-graph'
import { foldsKeyOf, useArrangedBoxes } from './use-arranged-boxes'
import { useArrangementRecord } from './use-record'
import { useSizing } from './use-sizing'

/** `show` brings into view what these leave of the graph. */
const foldTools = ({ expandAll, collapseAll, showLevels, levelCount }: FoldControls, show: () => void) => ({
  onExpandAll() {
    expandAll()
    show()
  },
  onCollapseAll() {
    collapseAll()
    show()
  },
  onShowLevels(count: number) {
    showLevels(count)
    show()
  },
  levelCount,
})

const NO_FOLDS: readonly string[] = []
const NO_PLACES = {}

/** Decides where each box of a graph stands, and how the graph is looked at, and keeps what a person changes of it. */
export function useGraphArrangement(given: GraphArrangementOptions): GraphArrangement {
  // Remembered by the host's list, since a mended box is a new object and the placer knows boxes
  // by their object. Mended anew at each drawing, such boxes would also be drawn anew.
  const nodes = useMemo(() => withSoundPlaces(given.nodes), [given.nodes])
  const options = { ...given, nodes }
  const { edges, own, storeKey, opening, minZoom = 0.05, folds, nameOf } = options
  const isOffered = (id: string) => id === own.id || isArrangementPreset(id)
  const defaultArrangement = options.defaultArrangement ?? own.id
  const { record, change } = useArrangementRecord({ store: options.store, storeKey, isOffered, defaultArrangement })
  // The host's arrangement wins over the kept one. Choosing another is then still written to the
  // record, but doesn't show.
  const arrangement = options.arrangement ?? record.arrangement
  // biome-ignore lint/correctness/useExhaustiveDependencies: Each graph is asked once for its first folds.
  const firstFolds = useMemo(() => folds?.initial() ?? NO_FOLDS, [storeKey])
  // An empty kept list wins over the first folds: whoever has opened everything finds it open
  // again.
  const folded = folds ? (record.collapsed ?? firstFolds) : NO_FOLDS

  const [view] = useState(() => {
    const first = new OpeningView()
    // Counts with the values of the first drawing alone. The kept viewport is handed over only
    // where the host gives `opening`.
    first.start(opening && record.viewport, opening !== undefined || arrangement !== own.id)
    return first
  })
  const { frame, retake } = useMeasuredFrame(options.frameOf, measureFrame)
  const sized = useSizing({ options, arrangement, chosen: record.density, frame, change })
  const { density, moves, keptUnder } = sized
  const isOpening = view.isOpening(opening)
  const kept = record.places[keptUnder] ?? NO_PLACES
  const boxes = useArrangedBoxes({ ...sized, options, arrangement, folded, frame, isOpening, kept })

  const { frame: frameGraph, ...viewing } = useOpeningView({
    ...boxes,
    view,
    storeKey,
    opening,
    minZoom,
    arrangement,
    density,
    frame,
    hasFrame: options.frameOf !== undefined,
    kept: record.viewport,
    keep: (viewport) => change(looking(viewport)),
    retakeFrame: retake,
    seen() {
      const seen = seenGraph(boxes.nodes, edges, folded, options.foldsAlong)
      // Boxes inside a group are left out, as their positions count from the group's corner and
      // not from the graph's.
      const outside = seen.nodes.filter(({ parentId, hidden }) => !parentId && !hidden)
      return { boxes: outside.map(({ id, position }) => ({ id, ...position })), edges: seen.edges }
    },
  })

  const arrangeTo = (id: string) => {
    if (id === arrangement || !isOffered(id)) return
    view.personActs()
    change(choosing(id))
  }
  const setDensity = (value: NodeDensity) => {
    if (value === density) return
    view.personActs()
    view.fitAfterLayout()
    change(choosingDensity(value))
  }
  // What is forgotten belongs to the arrangement and density of the drawing in which it was
  // pressed, even if the question is answered later. A no changes nothing. With a question, no key
  // is passed and the default arrangement is chosen; without one, the shown key is passed and the
  // arrangement stays.
  const resetLayout = async () => {
    const { confirmReset } = options
    if (confirmReset && !(await confirmReset())) return
    view.personActs()
    moves.forgetPlaces()
    change(forgettingPlaces(confirmReset ? undefined : keptUnder))
    if (confirmReset && arrangement !== defaultArrangement) change(choosing(defaultArrangement))
    else frameGraph()
  }
  // Empty until someone hands controls to `onFoldControls`; until then the group gets no fold
  // tools.
  const [foldControls, onFoldControls] = useState<FoldControls>()

  return {
    ...viewing,
    arrangement,
    nodes: boxes.nodes,
    arranged: boxes.isArranged,
    onNodesChange: moves.onNodesChange,
    arrangeTo,
    resetLayout,
    minZoom,
    density,
    setDensity,
    group: (extras) =>
      arrangeGroup({
        ...extras,
        arrangement,
        own: [own],
        onArrange: arrangeTo,
        onReset: resetLayout,
        density: nameOf && { value: density, onChange: setDensity },
        // Where a layout follows, the view waits for it.
        fold: folds && foldControls && foldTools(foldControls, () => !boxes.runs && frameGraph()),
      }),
    fit: () => frameGraph({ kind: 'fit' }),
    keepPlaces: (places) => change(placing(keptUnder, new Map(Object.entries(places)))),
    picture: boxes.picture,
    frame,
    box: boxes.box,
    folded,
    onFoldedChange(next, pressed) {
      view.personActs()
      // Without another fold no layout follows, and a later one would take the view away from the person.
      if (boxes.runs && foldsKeyOf(next) !== boxes.foldsKey) {
        // With no pressed box the whole graph is fitted after the layout; otherwise the view holds
        // on to that box. The comparison above sorts the ids, so `b, a` after `a, b` is no other
        // fold.
        if (pressed === undefined) view.fitAfterLayout()
        else view.holdAfterLayout(pressed)
      }
      change(folding(folded, next))
    },
    onFoldControls,
  }
}
