import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { Box, Point } from '@quendal/diagrams/layouts/graph'
import { type NodesStore, useNodesStore, useOptionsStore, ViewportPortal } from '@xyflow/react'
import {
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react'
import { DensityContext } from '../canvas/surroundings'
import type { FitOptions } from '../fit/fit-options'
import { internalBox, useGraphFit } from '../fit/use-graph-fit'
import { type EdgeLabelLayout, EdgeLabelLayoutContext } from '../lines/edge-label-layout'
import { FoldButton, type FoldSide } from './fold-button'
import { clearOfLabels, type FoldPlace, foldPlace, foldSide } from './fold-places'
import type { Folds } from './use-folds'
import { useSecondPress } from './use-second-press'

export interface FoldButtonsProps {
  readonly folds: Folds
  readonly fitOptions?: FitOptions | undefined
}

const REFIT_MS = 200
/** Less than this is a rounding. */
const LEAST_REACH = 0.5
const NO_SHIFTS: Readonly<Record<string, number>> = {}

/** A button beside each box that others hang from. */
export function FoldButtons({ folds, fitOptions }: FoldButtonsProps) {
  const { state, toggle, refitKey } = folds
  const density = useContext(DensityContext)
  const showsNames = density === 'names'
  const placesText = useNodesStore(usePlacesOf(folds))
  const places = useMemo(() => JSON.parse(placesText) as readonly FoldPlace[], [placesText])
  const labels = usePlacedLabels(useContext(EdgeLabelLayoutContext))
  const canvas = useOptionsStore(({ domNode }) => domNode)

  // What a box draws beyond itself would lie under its button.
  const [reach, setReach] = useState({ placesText: '', shifts: NO_SHIFTS })
  useLayoutEffect(() => {
    if (!canvas || showsNames) return
    const shifts = places.flatMap(({ id, side }) => {
      const box = canvas.querySelector(`.react-flow__node[data-id="${CSS.escape(id)}"]`)
      const beyond = !box
        ? 0
        : side === 'right'
          ? box.scrollWidth - box.clientWidth
          : box.scrollHeight - box.clientHeight
      return beyond > LEAST_REACH ? [[id, Math.round(beyond)]] : []
    })
    setReach({ placesText, shifts: Object.fromEntries(shifts) })
  }, [canvas, places, placesText, showsNames])
  const shifts = reach.placesText === placesText ? reach.shifts : NO_SHIFTS

  const fitGraph = useGraphFit()
  const latest = useLatestRef({ fitGraph, fitOptions })
  const fittedFor = useRef(refitKey)
  useEffect(() => {
    if (fittedFor.current === refitKey) return
    fittedFor.current = refitKey
    latest.current.fitGraph({ duration: REFIT_MS, ...latest.current.fitOptions })
  }, [refitKey, latest])

  const press = useSecondPress(canvas, toggle)
  if (places.length === 0) return null
  return (
    <ViewportPortal>
      {places.map((place) => {
        const { id, side } = place
        const beyond = shifts[id] ?? 0
        const { x, y } = showsNames ? place : clearOfLabels(place, labels)
        const at = side === 'right' ? { x: x + beyond, y } : { x, y: y + beyond }
        return (
          <div
            key={id}
            className="pointer-events-none absolute top-0 left-0"
            style={{ transform: holderTransform(at, side, showsNames), zIndex: ABOVE_BOXES }}
            data-graph-node-for={id}
          >
            <FoldButton
              folded={state.folded.has(id)}
              count={state.descendantCount.get(id) ?? 0}
              side={side}
              size={showsNames ? 'chip' : 'xs'}
              onToggle={() => press(id)}
            />
          </div>
        )
      })}
    </ViewportPortal>
  )
}

/** A selected box is raised by 1,000. */
const ABOVE_BOXES = 1001

function holderTransform({ x, y }: Point, side: FoldSide, isWithin: boolean): string {
  const place = `translate(${x}px, ${y}px)`
  if (isWithin) return `${place} translate(-100%, -50%)`
  return side === 'right' ? `${place} translate(2px, -50%)` : `${place} translate(-50%, 2px)`
}

/** Reads from the canvas where the buttons stand, as one text: boxes that don't fold can move without a drawing. */
function usePlacesOf({ state, childrenOf }: Folds): (store: NodesStore) => string {
  const showsNames = useContext(DensityContext) === 'names'
  // A folded branch isn't arranged any more, so its button stays on the side where it was.
  const [sides] = useState(() => new Map<string, FoldSide>())
  return useCallback(
    ({ nodeLookup }) => {
      const boxOf = (id: string): Box | undefined => {
        const node = nodeLookup.get(id)
        return node && internalBox(node)
      }
      const places = [...state.foldable].flatMap((id) => {
        const box = boxOf(id)
        if (!box || state.hiddenNodes.has(id) || nodeLookup.get(id)?.hidden) return []
        const known = state.folded.has(id) ? sides.get(id) : undefined
        const side =
          known ??
          foldSide(
            box,
            (childrenOf.get(id) ?? []).flatMap((child) => boxOf(child) ?? []),
          )
        sides.set(id, side)
        return [foldPlace(id, box, showsNames ? 'right' : side)]
      })
      return JSON.stringify(places)
    },
    [state, childrenOf, showsNames, sides],
  )
}

const NO_LABELS: readonly Box[] = []

function usePlacedLabels(layout: EdgeLabelLayout | undefined): readonly Box[] {
  const placed = useSyncExternalStore(layout?.places.subscribe ?? (() => () => {}), () => layout?.placed)
  return useMemo(() => {
    if (!placed || placed.size === 0) return NO_LABELS
    return [...placed].flatMap(([id, { x, y, folded, hidden }]) => {
      const { width, height } = (folded ? undefined : layout?.sizes.get(id)) ?? { width: 12, height: 12 }
      return hidden ? [] : [{ x: x - width / 2, y: y - height / 2, width, height }]
    })
  }, [placed, layout])
}
