import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { Link, Size } from '@quendal/diagrams/layouts/graph'
import { READABLE_ZOOM } from '@quendal/diagrams/layouts/measures'
import { isOneColumnFrame } from '@quendal/diagrams/layouts/viewports'
import type { Viewport } from '@xyflow/react'
import { type ReactElement, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'
import type { KeptViewport } from '../arrangement/record'
import { FitLayer } from './fit-layer'
import { type MeasuredFrame, measureFrame, usableSize } from './frame'
import type { Opening, OpeningView } from './opening-view'
import { firstViewPlan, type PlacedBox, type ViewPlan } from './plan'

interface SeenBoxes {
  readonly boxes: readonly PlacedBox[]
  readonly edges: readonly Link[]
}

interface ViewOf {
  readonly view: OpeningView
  readonly storeKey: string | undefined
  readonly opening: Opening | undefined
  readonly minZoom: number
  readonly arrangement: string
  readonly density: string
  /** Whether the view of a change waits for a layout. */
  readonly runs: boolean
  readonly isArranged: boolean
  /** Whether boxes have been arranged before. */
  readonly hasPlaces: boolean
  readonly graphKey: string
  readonly runKey: string
  readonly foldsKey: string
  readonly frame: MeasuredFrame | undefined
  readonly hasFrame: boolean
  readonly box: Size
  readonly kept: KeptViewport | undefined
  keep(viewport: KeptViewport | undefined): void
  retakeFrame(): void
  seen(): SeenBoxes
}

/** A graph that doesn't fit opens at its top in these arrangements. */
const TOP_ANCHORED = ['wrap', 'cascade']

/** Moves the view of a graph that opens, arrives and changes, as far as nobody else has moved it. */
export function useOpeningView(options: ViewOf): {
  readonly fitLayer: ReactElement
  /** Shows all of the graph, or what its plan says, once the boxes stand where they are to stand by then. */
  frame(plan?: ViewPlan): void
  onMoveStart(isPersons: boolean): void
  onMoveEnd(isPersons: boolean, viewport: Viewport): void
  takeView(): void
} {
  const { view, storeKey, opening, arrangement, density, runs, isArranged, frame, foldsKey } = options
  const latest = useLatestRef(options)

  const shown = useRef({ storeKey, arrangement, density })
  useLayoutEffect(() => {
    const { current: before } = shown
    shown.current = { storeKey, arrangement, density }
    if (before.storeKey !== storeKey) {
      view.start(latest.current.opening && latest.current.kept, true)
    } else if (before.arrangement !== arrangement || (before.density !== density && !view.isRestored)) {
      if (runs) view.fitAfterLayout()
      else view.refit()
    }
  }, [view, latest, storeKey, arrangement, density, runs])

  // biome-ignore lint/correctness/useExhaustiveDependencies: What a fold or another arrangement brings can change the tools.
  useEffect(() => {
    latest.current.retakeFrame()
  }, [foldsKey, arrangement, density])

  // Pieces can arrive faster than they are arranged. The view follows them all the same.
  const isFollowing = opening?.settled === false && options.hasPlaces
  const isReady = (isArranged || isFollowing) && (!options.hasFrame || frame !== undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: The view follows these, and nothing else.
  useEffect(() => {
    if (!isReady) return
    const { boxes, edges } = options.seen()
    const positions = new Map(boxes.map(({ id, x, y }) => [id, { x, y }]))
    if (!view.afterLayout({ ...options, edges, positions })) options.keep(undefined)
  }, [isReady, isArranged, frame, options.runKey, options.graphKey, foldsKey, opening?.settled, opening?.framing])

  // What stands elsewhere by now is drawn before it is framed.
  const [wish, setWish] = useState<{ readonly plan?: ViewPlan }>()
  useEffect(() => {
    if (wish) view.refit(wish.plan)
  }, [view, wish])

  const plan = useCallback(
    (pane: Element): ViewPlan => view.takePlan() ?? firstView(pane, latest.current),
    [view, latest],
  )
  const keepView = useCallback(
    ({ x, y, zoom }: Viewport) => {
      const { opening: isKept, frame: measured, keep } = latest.current
      if (isKept) keep({ x: Math.round(x), y: Math.round(y), zoom, ...(measured && { paneW: measured.w }) })
    },
    [latest],
  )
  const { minZoom, hasFrame } = options
  return {
    fitLayer: <FitLayer view={view} minZoom={minZoom} plan={plan} hasFrame={hasFrame} onKept={keepView} />,
    frame(wished) {
      options.retakeFrame()
      setWish({ plan: wished })
    },
    onMoveStart: useCallback((isPersons) => view.moveStarts(isPersons), [view]),
    onMoveEnd: useCallback(
      (isPersons, viewport) => {
        if (view.moveEnds(isPersons, viewport)) keepView(viewport)
      },
      [view, keepView],
    ),
    takeView: useCallback(() => view.takeView(), [view]),
  }
}

function firstView(pane: Element, { opening, arrangement, frame: measured, box, seen }: ViewOf): ViewPlan {
  const own = opening?.firstView?.(pane)
  if (own) return { kind: 'view', viewport: own }
  if (!opening || arrangement === 'fit-screen') return { kind: 'fit' }
  const frame = measured ?? measureFrame(pane)
  const { boxes, edges } = seen()
  const isOneColumn = frame !== undefined && isOneColumnFrame(frame.w, box.width)
  return firstViewPlan({
    nodes: boxes,
    edges,
    box,
    pane: frame && usableSize(frame),
    zoom: isOneColumn ? 1 : READABLE_ZOOM,
    topOnly: isOneColumn || TOP_ANCHORED.includes(arrangement),
  })
}
