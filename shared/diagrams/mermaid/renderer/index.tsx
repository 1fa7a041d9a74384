import { cn } from '@quendal/design-system/cn'
import { Skeleton } from '@quendal/design-system/loaders'
import { BLOCK_DEFERRED_ATTR } from '@quendal/rich-content/blocks/staged-reveal'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { markdownToPlainText } from '@quendal/rich-content/plain-text'
import { type RefObject, useEffect, useRef, useState } from 'react'
import type { RepairResult } from '../repair/repair-diagram'
import { preloadMermaid } from '../runtime/load-runtime'
import type { MermaidRenderOptions } from '../runtime/style'
import {
  detectDiagramType,
  isHorizontalFlowchart,
  toSidewaysFlowchart,
  toVerticalFlowchart,
} from '../source/detect-type'
import { diagramName } from '../source/diagram-name'
import { DiagramViewport, type DiagramViewportProps } from '../viewport'
import { mermaidInWords } from '../words'
import { MermaidFailure } from './failure'
import { largerDrawing } from './larger-drawing'
import { useDiagramDrawTurn } from './use-draw-turn'
import { type DrawingWish, useDrawing } from './use-drawing'

/** In a narrower place, pies and flowcharts that run sideways are drawn another way. */
const NARROW_WIDTH_PX = 520

export interface MermaidRendererProps extends Pick<DiagramViewportProps, 'onSvgMounted' | 'fillHeight'> {
  readonly source: string
  readonly options: Omit<MermaidRenderOptions, 'pieLegend'>
  /** The text is still arriving. */
  readonly isStreamActive?: boolean
  readonly className?: string
  readonly hideViewportControls?: boolean
  /** Hears of every attempt to repair the text. */
  onLadderResult?(result: RepairResult): void
  /** In pixels. */
  readonly viewportMaxHeight?: number
  /** Somebody has chosen which way the diagram runs. */
  readonly keepsDirection?: boolean
  /** Told whether a flowchart whose text lets it run down runs to the right, where it can be read. */
  onTurned?(isTurned: boolean): void
}

function useIsNarrow(element: RefObject<Element | null>, isWatched: boolean): boolean {
  const [isNarrow, setNarrow] = useState(false)
  useEffect(() => {
    if (!isWatched || !element.current) return
    const sizes = new ResizeObserver(([entry]) => {
      const width = entry?.contentRect.width ?? 0
      if (width > 0) setNarrow(width < NARROW_WIDTH_PX)
    })
    sizes.observe(element.current)
    return () => sizes.disconnect()
  }, [element, isWatched])
  return isWatched && isNarrow
}

function Placeholder({ mayDraw }: { readonly mayDraw: boolean }) {
  const isDeferred = useUnifiedBlocks() && !mayDraw
  return (
    <div
      role="img"
      aria-busy
      aria-label={mayDraw ? 'Drawing the diagram' : 'Diagram — drawn when it scrolls into view'}
      className="space-y-2"
      {...(isDeferred && { [BLOCK_DEFERRED_ATTR]: '' })}
    >
      <Skeleton height="glyph" width="1/3" />
      <Skeleton height="4xl" width="full" />
    </div>
  )
}

/** To screen readers the drawing is one picture. Here they find what it says. */
function SpokenDiagram({ source }: { readonly source: string }) {
  const words = mermaidInWords(source)
  const said = words === undefined ? source : markdownToPlainText(words, { document: true })
  return (
    <div className="sr-only select-none">
      {said.split(/\n+/).map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two lines may say the same.
        <p key={index}>{line}</p>
      ))}
    </div>
  )
}

/** Draws the text of a diagram once it comes near to view, and goes on while the text arrives. */
export function MermaidRenderer(props: MermaidRendererProps) {
  const { source, options, isStreamActive = false, className, hideViewportControls, onSvgMounted } = props
  const { onLadderResult, viewportMaxHeight, fillHeight = false, keepsDirection = false, onTurned } = props
  const place = useRef<HTMLDivElement>(null)
  const { shouldDraw, endTurn } = useDiagramDrawTurn(place)

  const text = source.trim()
  const type = detectDiagramType(source)
  const isSideways = isHorizontalFlowchart(source)
  const isStacked = useIsNarrow(place, type === 'pie' || isSideways)
  const stacked = toVerticalFlowchart(text)
  // Elsewhere a large drawing opens in part, at a size at which it can be read.
  const opensWhole = useUnifiedBlocks() && !fillHeight
  const largerWay: DrawingWish['chooseDrawing'] = (drawn, first, draw) => {
    const otherWay = isStacked && drawn === stacked ? text : toSidewaysFlowchart(drawn)
    return largerDrawing(first, place.current?.clientWidth ?? 0, () => (otherWay ? draw(otherWay) : undefined))
  }
  const drawing = useDrawing({
    text: isStacked ? stacked : text,
    chooseDrawing: opensWhole && !keepsDirection ? largerWay : undefined,
    options: type === 'pie' ? { ...options, pieLegend: isStacked ? 'bottom' : 'right' } : options,
    isArriving: isStreamActive,
    shouldDraw,
    onRepair: (result) => onLadderResult?.(result),
  })
  const failure = isStreamActive ? undefined : drawing.failure
  const isTurned = drawing.isOtherWay === true && !isSideways
  useEffect(() => onTurned?.(isTurned), [isTurned, onTurned])

  useEffect(preloadMermaid, [])
  const isSettled = Boolean(drawing.svg || drawing.failure)
  useEffect(() => {
    // What is empty or still arrives may never be drawn, and others wait for their turn.
    if (isSettled || (shouldDraw && (!text || isStreamActive))) endTurn()
  }, [isSettled, shouldDraw, text, isStreamActive, endTurn])

  const label = diagramName(source)
  const panel = failure && <MermaidFailure failure={failure} source={source} />
  return (
    <div ref={place} className={cn('min-w-0', fillHeight && 'flex h-full flex-col', className)}>
      {drawing.svg ? (
        <figure className={cn('m-0 min-w-0', fillHeight && 'flex min-h-0 flex-1 flex-col')}>
          <DiagramViewport
            svg={drawing.svg}
            label={label}
            hideControls={hideViewportControls}
            fillHeight={fillHeight}
            maxFrameHeight={isStacked ? undefined : viewportMaxHeight}
            className={fillHeight ? 'min-h-0 flex-1' : undefined}
            onSvgMounted={onSvgMounted}
          />
          {!isStreamActive && <SpokenDiagram source={source} />}
          {panel && <figcaption className="mt-2">{panel}</figcaption>}
        </figure>
      ) : (
        panel || <Placeholder mayDraw={shouldDraw} />
      )}
    </div>
  )
}
