import { cn } from '@quendal/design-system/cn'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { type CSSProperties, useEffect, useEffectEvent, useId, useLayoutEffect, useRef, useState } from 'react'
import { type Size, shouldRefit, touchActionFor } from './fit'
import { PlacedDrawing, type Point } from './placed-drawing'
import { followPointers } from './pointers'
import { ZoomBar } from './zoom-bar'

/** Between the drawing and its frame, in pixels. */
const ALLOWANCE = 16

/** What the room for the zoom bar takes of the frame. A drawing that is called whole may not lie under the bar. */
function paddingOf(content: Element | null | undefined): number {
  if (!content) return ALLOWANCE
  const { paddingTop, paddingBottom } = getComputedStyle(content)
  return Math.max(ALLOWANCE, Number.parseFloat(paddingTop) + Number.parseFloat(paddingBottom))
}
const STEP = 1.25
const SLACK = 1

export interface DiagramViewportProps {
  /** Clean markup. */
  readonly svg: string
  /** What the drawing shows, in a few words. */
  readonly label: string
  readonly className?: string
  /** Without the zoom bar. */
  readonly hideControls?: boolean
  /** In pixels. */
  readonly maxFrameHeight?: number
  /** The frame is as high as its place. */
  readonly fillHeight?: boolean
  /** Hears of the drawing in its place, and of nothing when that leaves. */
  onSvgMounted?(svg: SVGSVGElement | null): void
}

const NOTHING_OVER = { x: false, y: false }

/** Shows a drawing at a size at which it can be read, to be zoomed and moved. */
export function DiagramViewport(props: DiagramViewportProps) {
  const { svg, label, className, hideControls = false, maxFrameHeight, fillHeight = false, onSvgMounted } = props
  const frame = useRef<HTMLDivElement>(null)
  const holder = useRef<HTMLDivElement>(null)
  const view = useRef({ userAdjusted: false, fitPending: false, frameSize: undefined as Size | undefined })
  const drawing = useRef<PlacedDrawing>(undefined)
  const [zoom, setZoom] = useState(1)
  const [over, setOver] = useState(NOTHING_OVER)
  const fitsWidth = useUnifiedBlocks() && !fillHeight
  const id = useId().replace(/[^\w-]/g, '')

  function room(): Size {
    const { clientWidth = 0, clientHeight = 0 } = frame.current ?? {}
    const height = maxFrameHeight ?? (fillHeight ? clientHeight : Number.POSITIVE_INFINITY)
    return {
      width: Math.max(0, clientWidth - ALLOWANCE),
      height: Math.max(0, height - paddingOf(holder.current?.parentElement)),
    }
  }

  /** A frame that grew with its drawing would take the zoom bar away from under the pointer. */
  function holdHeight(isHeld: boolean): void {
    if (!frame.current || fillHeight) return
    const { style, offsetHeight } = frame.current
    style.height = isHeld ? style.height || `${offsetHeight}px` : ''
  }

  function fitToFrame(): void {
    const placed = drawing.current
    if (!placed?.hasSize) return
    const { scale, whole } = placed.fitOf(room(), fitsWidth)
    view.current.userAdjusted = false
    holdHeight(false)
    placed.apply(scale)
    setZoom(scale)
    if (!whole) frame.current?.scrollTo({ left: 0, top: 0, behavior: 'instant' })
  }

  function zoomTo(next: number, around?: Point): void {
    const placed = drawing.current
    if (!placed) return
    view.current.userAdjusted = true
    holdHeight(true)
    placed.zoomTo(next, around)
    setZoom(placed.zoom)
  }

  const zoomBy = (factor: number) => zoomTo((drawing.current?.zoom ?? 1) * factor)

  const place = useEffectEvent(() => {
    if (!holder.current || !frame.current) return
    const last = drawing.current?.zoom ?? 1
    drawing.current = PlacedDrawing.in(holder.current, frame.current, svg, { id, name: label })
    onSvgMounted?.(drawing.current?.svg ?? null)
    if (view.current.userAdjusted) drawing.current?.apply(last)
    else if (view.current.frameSize) fitToFrame()
    else view.current.fitPending = true
  })
  const takeAway = useEffectEvent(() => onSvgMounted?.(null))
  // biome-ignore lint/correctness/useExhaustiveDependencies: another drawing, or another name, is placed anew.
  useLayoutEffect(() => {
    place()
    return takeAway
  }, [svg, label])

  const onFrameResize = useEffectEvent(() => {
    const { clientWidth: width = 0, clientHeight: height = 0 } = frame.current ?? {}
    const { frameSize: previous, ...state } = view.current
    const next = { width, height }
    const refits = shouldRefit({ previous, next, fillHeight, ...state })
    Object.assign(view.current, { frameSize: next, fitPending: false })
    return refits
  })
  const readOverflow = useEffectEvent(() => {
    const { scrollWidth = 0, clientWidth = 0, scrollHeight = 0, clientHeight = 0 } = frame.current ?? {}
    const [x, y] = [scrollWidth > clientWidth + SLACK, scrollHeight > clientHeight + SLACK]
    setOver((last) => (last.x === x && last.y === y ? last : { x, y }))
  })
  const fitAgain = useEffectEvent(fitToFrame)
  useEffect(() => {
    let waiting = 0
    const sizes = new ResizeObserver((entries) => {
      if (entries.some(({ target }) => target === frame.current) && onFrameResize()) {
        cancelAnimationFrame(waiting)
        waiting = requestAnimationFrame(() => fitAgain())
      }
      readOverflow()
    })
    for (const element of [frame.current, holder.current]) if (element) sizes.observe(element)
    const letters = new MutationObserver(() => {
      if (drawing.current?.readFontScale()) fitAgain()
    })
    letters.observe(document.documentElement, { attributeFilter: ['style'] })
    return () => {
      cancelAnimationFrame(waiting)
      sizes.disconnect()
      letters.disconnect()
    }
  }, [])

  const releaseHeight = useEffectEvent(() => holdHeight(false))
  // biome-ignore lint/correctness/useExhaustiveDependencies: there may be more room now, as in full screen.
  useEffect(releaseHeight, [maxFrameHeight])

  const zoomByPointer = useEffectEvent(zoomTo)
  const canScroll = useEffectEvent(() => over.x || over.y)
  useEffect(() => {
    if (!frame.current) return
    return followPointers(frame.current, {
      zoom: () => drawing.current?.zoom ?? 1,
      zoomTo: (next, around) => zoomByPointer(next, around),
      canScroll: () => canScroll(),
      onPan: () => {
        view.current.userAdjusted = true
      },
    })
  }, [])

  const isScrollable = over.x || over.y
  const height: CSSProperties = fillHeight ? {} : { maxHeight: maxFrameHeight }
  return (
    // Whatever the drawing says of its size or place, it stays in here.
    <div className={cn('group/diagram relative min-w-0 contain-[layout_paint]', fillHeight && 'h-full', className)}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: a double click repeats what the bar's button does. */}
      <div
        ref={frame}
        data-diagram-frame=""
        className={cn(
          'rounded-md outline-offset-[-2px]',
          fillHeight ? 'h-full overflow-auto' : 'overflow-x-auto overflow-y-hidden',
          isScrollable ? 'cursor-grab' : 'cursor-default',
          // A cut between two boxes would pass for the diagram's end.
          !fillHeight && over.y && 'mask-b-from-[calc(100%-2rem)]',
        )}
        style={{ ...height, touchAction: touchActionFor(over) }}
        {...(isScrollable && { tabIndex: 0, role: 'group', 'aria-label': `${label}: move with the arrow keys` })}
        onDoubleClick={fitToFrame}
      >
        <div
          data-zoom-bar-room={hideControls ? undefined : fillHeight ? 'always' : 'wide'}
          className={cn(
            'flex w-max min-w-full select-none justify-center px-2 pt-2',
            hideControls ? 'pb-2' : fillHeight ? 'min-h-full items-center pb-12' : 'sm:pb-12',
            !fillHeight && over.y && 'pb-8',
          )}
          style={{ touchAction: touchActionFor(over) }}
        >
          {/* Letters are measured without the page's own spacing. */}
          <div ref={holder} className="font-normal font-sans normal-case not-italic tracking-normal" />
        </div>
      </div>
      {!hideControls && (
        <ZoomBar
          zoom={zoom}
          floats={fillHeight}
          onZoomOut={() => zoomBy(1 / STEP)}
          onZoomIn={() => zoomBy(STEP)}
          onFit={fitToFrame}
        />
      )}
    </div>
  )
}
