import { Spinner } from '@quendal/design-system/spinner'
import { useReactFlow, useReactFlowStoreApi, type Viewport } from '@xyflow/react'
import { useEffect, useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react'
import { chromeInsets } from '../fit/chrome-reading'
import { useGraphFit } from '../fit/use-graph-fit'
import type { OpeningView } from './opening-view'
import { topViewport, type ViewPlan } from './plan'

interface FitLayerProps {
  readonly view: OpeningView
  readonly minZoom: number
  /** Answers what is to be shown in that element. */
  plan(pane: Element): ViewPlan
  /** The host names the element whose size frames the graph. The margin is then in pixels, as that size is. */
  readonly hasFrame: boolean
  /** Hears the view that a person has left by pressing something. */
  onKept(viewport: Viewport): void
}

const HOLD_MS = 300
const FRAME_MARGIN = 16
const MARGIN = 0.08

/** The canvas's sheet hides a graph that is about to be arranged: it would look done, and then jump. */
const OPENING = 'data-graph-opening'
/** With more boxes the graph doesn't fade in, since each step of that would paint all of them again. */
const LARGE = 'data-graph-large'
const LARGE_COUNT = 150
/** A longer wait is shown. */
const QUIET_MS = 400
/** Boxes that a layout leaves alone for so long are shown as they stand, still with the sign. */
const LONGEST_WAIT_MS = 5000

/** Moves the view as it is asked to. It stands within the canvas, and draws only that a graph is being arranged. */
export function FitLayer({ view, minZoom, plan, hasFrame, onKept }: FitLayerProps) {
  const { fitToken, restore, restoreAgain, isOpened } = useSyncExternalStore(view.requests.subscribe, view.requests.get)
  const flow = useReactFlow()
  const { optionsStore } = useReactFlowStoreApi()
  const fitGraph = useGraphFit()
  const move = useRef((_pane: Element) => {})
  useEffect(() => {
    move.current = (pane) => {
      const step = plan(pane)
      const viewport = flow.getViewport()
      if (step.kind === 'hold') {
        const { x, y, zoom } = viewport
        const held = { x: x - step.dx * zoom, y: y - step.dy * zoom, zoom }
        if (step.dx !== 0 || step.dy !== 0) flow.setViewport(held, step.isPressed ? undefined : { duration: HOLD_MS })
        if (step.isPressed) onKept(held)
      } else if (step.kind === 'view') {
        flow.setViewport(step.viewport)
      } else if (step.kind === 'top') {
        const size = { width: pane.clientWidth, height: pane.clientHeight }
        flow.setViewport(topViewport(step, size, chromeInsets(pane).top))
      } else {
        fitGraph({ maxZoom: 1, minZoom, ...(hasFrame ? { marginPx: FRAME_MARGIN } : { margin: MARGIN }) })
      }
    }
  })

  // biome-ignore lint/correctness/useExhaustiveDependencies: Another number asks for the same view again.
  useEffect(() => {
    if (restore) flow.setViewport(restore)
  }, [restore, restoreAgain])

  useEffect(() => {
    if (fitToken === 0) return
    const pane = optionsStore.getState().domNode
    if (!pane) return
    return whenSeen(pane, () => {
      move.current(pane)
      view.planIsDone()
    })
  }, [fitToken, optionsStore, view])

  const marker = useRef<HTMLSpanElement>(null)
  const [isSlow, setSlow] = useState(false)
  useLayoutEffect(() => {
    const canvas = marker.current?.closest('.react-flow')
    if (isOpened || !canvas) return
    const show = () => canvas.removeAttribute(OPENING)
    canvas.toggleAttribute(LARGE, flow.getNodes().length > LARGE_COUNT)
    canvas.setAttribute(OPENING, '')
    const sign = setTimeout(() => setSlow(true), QUIET_MS)
    const end = setTimeout(() => {
      if (!view.isRestored) move.current(canvas)
      show()
    }, LONGEST_WAIT_MS)
    return () => {
      clearTimeout(sign)
      clearTimeout(end)
      setSlow(false)
      show()
    }
  }, [isOpened, view, flow])
  return (
    <>
      <span ref={marker} hidden />
      {isSlow && (
        // Above the boxes, which are shown when the wait gets long.
        <div className="pointer-events-none absolute inset-0 z-5 grid place-items-center text-muted-foreground">
          <span className="rounded-full bg-background p-2">
            <Spinner label="Arranging" />
          </span>
        </div>
      )}
    </>
  )
}

/** Runs once the element has a size, and not before the next turn. The answer cancels it. */
function whenSeen(element: Element, run: () => void): () => void {
  const sizes = new ResizeObserver(() => {
    if (element.clientWidth === 0 || element.clientHeight === 0) return
    sizes.disconnect()
    run()
  })
  // A hidden window gets no animation frames, and so no sizes either.
  const timer = setTimeout(() => {
    if (element.clientWidth > 0 && element.clientHeight > 0) run()
    else sizes.observe(element)
  })
  return () => {
    clearTimeout(timer)
    sizes.disconnect()
  }
}
