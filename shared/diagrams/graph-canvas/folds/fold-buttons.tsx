/*
 * Draws the fold buttons in the moving layer of the canvas. Places are read from the nodes store
 * as text, parsed, and cut down to those in view; each is then pushed beyond what its box draws
 * outside itself and clear of line labels. Where density shows names, buttons lie within their
 * boxes and both corrections are left out. The same component fits the graph again when the refit
 * key changes, and brings a button into view when it is reached by keyboard.
 */
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { Box, Point } from '@quendal/diagrams/layouts/graph'
import {
  type Node,
  type NodesStore,
  Position,
  useNodesStore,
  useOptionsStore,
  useReactFlow,
  ViewportPortal,
} from '@xyflow/react'
import {
  memo,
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
import { ReadableScales } from '../information/readable-scales'
import { type EdgeLabelLayout, EdgeLabelLayoutContext } from '../lines/edge-label-layout'
import type { GraphDetails } from '../menus/menu'
import { nameOf } from '../menus/names'
import { useButtonsInView } from './buttons-in-view'
import { FoldButton, type FoldSide } from './fold-button'
import { clearOfLabels, type FoldPlace, foldPlace, foldSide } from './fold-places'
import type { Folds } from './use-folds'
import { useSecondPress } from './use-second-press'

interface FoldButtonsProps {
  readonly folds: Folds
  readonly details: GraphDetails
  readonly fitOptions?: FitOptions | undefined
}

interface NamedPlace extends FoldPlace {
  readonly name: string
}

const REFIT_MS = 200
/** Less than this is a rounding. */
const LEAST_REACH = 0.5
/**
 * Shared empty values keep their identity, so setting them again causes no further drawing.
 */
const NO_SHIFTS: ReadonlyMap<string, number> = new Map()
const NO_PLACES: readonly FoldPlace[] = []

/** A button beside each box that others hang from. */
export function FoldButtons({ folds, details, fitOptions }: FoldButtonsProps) {
  const { state, toggle, refitKey } = folds
  const density = useContext(DensityContext)
  const showsNames = density === 'names'
  // The store's answer is compared as text: as long as it reads the same, nothing here is drawn
  // again and the parsed places stay the same objects.
  const placesText = useNodesStore(usePlacesOf(folds, details))
  const allPlaces = useMemo(() => JSON.parse(placesText) as readonly NamedPlace[], [placesText])
  const places = useButtonsInView(allPlaces)
  const labels = usePlacedLabels(useContext(EdgeLabelLayoutContext))
  const canvas = useOptionsStore(({ domNode }) => domNode)

  const shifts = useReach(canvas, showsNames ? NO_PLACES : places)

  const fitGraph = useGraphFit()
  const latest = useLatestRef({ fitGraph, fitOptions })
  // Starts with the current key, so the first drawing doesn't fit the graph; only a later change
  // does.
  const fittedFor = useRef(refitKey)
  useEffect(() => {
    if (fittedFor.current === refitKey) return
    fittedFor.current = refitKey
    // The options come last, so a duration given there wins over this one.
    latest.current.fitGraph({ duration: REFIT_MS, ...latest.current.fitOptions })
  }, [refitKey, latest])

  const { getViewport } = useReactFlow()
  // The library brings only boxes into view that are reached by Tab.
  const reachByTab = useCallback(
    (id: string, place: Point) => {
      const { x, y, zoom } = getViewport()
      // From units of the canvas to pixels within it: with the view at x = -500 and zoom 0.5, a
      // place at 1200 is seen at -500 + 600 = 100.
      const [across, down] = [x + place.x * zoom, y + place.y * zoom]
      const isSeen = canvas && across >= 0 && across <= canvas.clientWidth && down >= 0 && down <= canvas.clientHeight
      // Both zoom limits are the present zoom, so the view moves without changing its scale.
      if (!isSeen) void latest.current.fitGraph({ nodes: [{ id }], minZoom: zoom, maxZoom: zoom, duration: REFIT_MS })
    },
    [canvas, getViewport, latest],
  )

  const press = useSecondPress(canvas, toggle)
  // Must stay below the hooks, which have to run in the same order at each drawing, also when
  // there are no buttons.
  if (places.length === 0) return null
  return (
    <ViewportPortal>
      <ReadableScales>
        {places.map((place) => {
          const { id, side, name } = place
          // Moves the button only away from its box: along x at the right side, along y at the
          // bottom.
          const beyond = shifts.get(id) ?? 0
          const { x, y } = showsNames ? place : clearOfLabels(place, labels)
          return (
            <PlacedButton
              key={id}
              id={id}
              name={name}
              x={side === 'right' ? x + beyond : x}
              y={side === 'right' ? y : y + beyond}
              side={side}
              isWithin={showsNames}
              folded={state.folded.has(id)}
              count={state.descendantCount.get(id) ?? 0}
              onToggle={press}
              onReachByTab={reachByTab}
            />
          )
        })}
      </ReadableScales>
    </ViewportPortal>
  )
}

interface PlacedButtonProps extends Point {
  readonly id: string
  /** Of its box. */
  readonly name: string
  readonly side: FoldSide
  /** It lies within its box. */
  readonly isWithin: boolean
  readonly folded: boolean
  readonly count: number
  onToggle(id: string): void
  onReachByTab(id: string, place: Point): void
}

/** Drawn again only when something of its own has changed: a graph can have hundreds. */
const PlacedButton = memo(function PlacedButton({
  id,
  name,
  x,
  y,
  side,
  isWithin,
  folded,
  count,
  onToggle,
  onReachByTab,
}: PlacedButtonProps) {
  return (
    <div
      className="pointer-events-none absolute top-0 left-0"
      style={{
        transform: holderTransform({ x, y }, side, isWithin),
        transformOrigin: side === 'right' ? 'left' : 'top',
        zIndex: ABOVE_BOXES,
      }}
      data-graph-node-for={id}
    >
      <FoldButton
        folded={folded}
        count={count}
        side={side}
        ofBox={name}
        size={isWithin ? 'chip' : 'xs'}
        onToggle={() => onToggle(id)}
        onFocus={({ target }) => {
          // A press with the mouse also gives focus, but the view shouldn't move under it. Only
          // focus that the browser shows, as after Tab, gets there.
          if (target.matches(':focus-visible')) onReachByTab(id, { x, y })
        }}
      />
    </div>
  )
})

/**
 * How far each box draws beyond itself on the side of its button, which would lie on that. It is measured again when
 * other boxes have buttons, or other sizes, and not while one is dragged.
 */
function useReach(canvas: Element | null, places: readonly FoldPlace[]): ReadonlyMap<string, number> {
  // The position is left out on purpose, as a dragged box would change it at each step. The size
  // is never read back; it is there to make the text differ, which runs the effect again.
  const sizes = JSON.stringify(places.map(({ id, side, from, to }) => [id, side, Math.round(to - from)]))
  const [shifts, setShifts] = useState(NO_SHIFTS)
  // Runs before the browser paints, so a button isn't first seen lying on what its box draws.
  useLayoutEffect(() => {
    if (!canvas) return
    const measured = (JSON.parse(sizes) as readonly (readonly [string, FoldSide])[]).flatMap(([id, side]) => {
      const box = canvas.querySelector(`.react-flow__node[data-id="${CSS.escape(id)}"]`)
      if (!box) return []
      // Content that is 180 wide in a box of 160 gives 20, and the button stands that much farther
      // out.
      const beyond = side === 'right' ? box.scrollWidth - box.clientWidth : box.scrollHeight - box.clientHeight
      return beyond > LEAST_REACH ? [[id, Math.round(beyond)] as const] : []
    })
    setShifts(measured.length === 0 ? NO_SHIFTS : new Map(measured))
  }, [canvas, sizes])
  return shifts
}

/** A selected box is raised by 1,000. */
const ABOVE_BOXES = 1001

function holderTransform({ x, y }: Point, side: FoldSide, isWithin: boolean): string {
  const place = `translate(${x}px, ${y}px)`
  if (isWithin) return `${place} translate(-100%, -50%)`
  // These shifts come before the scale, so the gap of 2px isn't scaled. The holder's origin is the
  // edge that faces the box, so that edge stays put while the button grows away from it.
  const aside = side === 'right' ? 'translate(2px, -50%)' : 'translate(-50%, 2px)'
  return `${place} ${aside} scale(var(--graph-fold-button-scale, 1))`
}

/** Where the lines of a box leave it: a branch that opens folded has never been arranged. */
function lineSide({ sourcePosition }: Node): FoldSide | undefined {
  if (!sourcePosition) return undefined
  // Lines that leave to the left count as sideways too, since there are only two sides for a
  // button.
  return sourcePosition === Position.Right || sourcePosition === Position.Left ? 'right' : 'bottom'
}

/** Reads from the canvas where the buttons stand, as one text: boxes that don't fold can move without a drawing. */
function usePlacesOf({ state, childrenOf }: Folds, details: GraphDetails): (store: NodesStore) => string {
  const showsNames = useContext(DensityContext) === 'names'
  // A folded branch isn't arranged any more, so its button stays on the side where it was.
  const [sides] = useState(() => new Map<string, FoldSide>())
  // The function must stay the same between drawings, or the texts it remembers would be lost each
  // time.
  return useMemo(() => {
    const placesIn = ({ nodeLookup }: NodesStore) => {
      const boxOf = (id: string): Box | undefined => {
        const node = nodeLookup.get(id)
        return node && internalBox(node)
      }
      const places = [...state.foldable].flatMap((id) => {
        const node = nodeLookup.get(id)
        const box = boxOf(id)
        // A foldable box may not be in the store, or may be hidden by a fold or by its own flag;
        // none of these gets a button.
        if (!node || !box || state.hiddenNodes.has(id) || node.hidden) return []
        // For a folded box the remembered side comes first, then the side of its lines. An open
        // box is always judged by where its children lie now.
        const known = state.folded.has(id) ? (sides.get(id) ?? lineSide(node)) : undefined
        const side =
          known ??
          foldSide(
            box,
            (childrenOf.get(id) ?? []).flatMap((child) => boxOf(child) ?? []),
          )
        // Kept also while names are shown and the button is placed at the right anyway, so the
        // real side is known when the density changes back.
        sides.set(id, side)
        return [{ ...foldPlace(id, box, showsNames ? 'right' : side), name: nameOf(node, details) }]
      })
      return JSON.stringify(places)
    }
    // The canvas asks at each drawing, also where no box has moved.
    const known = new WeakMap<NodesStore, string>()
    // One text for each store object, and a new map whenever the folds, details or density change,
    // since the old texts no longer hold then.
    return (store) => {
      const places = known.get(store) ?? placesIn(store)
      known.set(store, places)
      return places
    }
  }, [state, childrenOf, details, showsNames, sides])
}

const NO_LABELS: readonly Box[] = []

function usePlacedLabels(layout: EdgeLabelLayout | undefined): readonly Box[] {
  // Without a layout it subscribes to nothing and yields undefined. With one, a new drawing needs
  // a new `placed` object, because the snapshots are compared by identity.
  const placed = useSyncExternalStore(layout?.places.subscribe ?? (() => () => {}), () => layout?.placed)
  return useMemo(() => {
    if (!placed || placed.size === 0) return NO_LABELS
    return [...placed].flatMap(([id, { x, y, folded, hidden }]) => {
      // A folded label, or one whose size isn't known, counts as 12 by 12. Labels are placed by
      // their middle: one of 40 by 20 at (100, 50) gives a box that starts at (80, 40).
      const { width, height } = (folded ? undefined : layout?.sizes.get(id)) ?? { width: 12, height: 12 }
      return hidden ? [] : [{ x: x - width / 2, y: y - height / 2, width, height }]
    })
  }, [placed, layout])
}
