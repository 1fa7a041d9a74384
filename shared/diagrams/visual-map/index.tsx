import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Skeleton } from '@quendal/design-system/loaders'
import { artifactSourceText } from '@quendal/rich-content/artifacts/data'
import { UnreadableArtifact } from '@quendal/rich-content/artifacts/shell'
import { useThemeModeOrScope } from '@quendal/rich-content/blocks/app-bindings/theme'
import { ReportBlockFailure } from '@quendal/rich-content/blocks/failures/report-block-failure'
import { KindFullScreen, useKindFullScreen } from '@quendal/rich-content/blocks/full-screen'
import { FullScreenStateContext } from '@quendal/rich-content/blocks/full-screen/state'
import { UnifiedBlocksProvider, useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { RichContentHostSuspense } from '@quendal/rich-content/markdown-core'
import { ContentImage } from '@quendal/rich-content/media/content-image'
import { type ReactNode, use, useMemo, useRef, useState } from 'react'
import type { MapNodeState, PickedNode } from '../map-engine'
import { MapActions, useMapCanvas } from './actions'
import type { Drawing } from './draw'
import { isZoomed, LayoutChips, type LegendWords, MapLegend, PickedChip, ZoomControls } from './footer'
import { Markup, useCleanDrawing, WideNarrowFaces } from './initial-face'
import { demoteVerified, layoutCheckState } from './layout-state'
import { mapTitle, readVisualMap, type VisualMapRecord } from './read-visual-map'
import { useBoundMap } from './use-bound-map'
import { useDrawnMap, useLayoutCheck, useMapEngine } from './use-drawn-map'
import { useMapWidth } from './use-map-width'

interface VisualMapProps extends LegendWords {
  readonly value: unknown
  /** Its text still arrives. */
  readonly streaming?: boolean
  readonly theme?: 'light' | 'dark'
  onNodePick?(node: PickedNode | null): void
  /** Given, the owner decides what is selected. Null selects nothing. */
  readonly selectedNodeId?: string | null
  readonly actions?: boolean
  readonly openOnCanvas?: boolean
  /** It is as high as its place. */
  readonly fillHeight?: boolean
  /** Shown where the map can't be drawn here. */
  readonly fallbackSvg?: string
  readonly fallbackImageUrl?: string
  readonly className?: string
  readonly nodeStatus?: Readonly<Record<string, string>>
  readonly currentNodeId?: string
  readonly nodeTone?: Readonly<Record<string, string>>
  /** Drawings made ahead, shown until the map is drawn here. */
  readonly initialSvg?: string
  readonly narrowInitialSvg?: string
  /** Another map for narrow places. */
  readonly narrowValue?: unknown
  readonly narrowMaxPx?: number
  readonly ownFullScreenButton?: boolean
}

const NARROW_MAX_PX = 499

/** A map that an agent has written, drawn by the map engine. */
export function VisualMap(props: VisualMapProps) {
  const map = useMemo(() => readVisualMap(props.value), [props.value])
  const isFramed = use(FullScreenStateContext) !== null
  return (
    <UnifiedBlocksProvider>
      <RichContentHostSuspense fallback={<MapSkeleton />}>
        {isFramed ? (
          <MapView {...props} />
        ) : (
          <KindFullScreen title={(map && mapTitle(map)) ?? 'Visual map'}>
            <MapView ownFullScreenButton {...props} />
          </KindFullScreen>
        )}
      </RichContentHostSuspense>
    </UnifiedBlocksProvider>
  )
}

const MapSkeleton = () => <Skeleton role="status" aria-label="Drawing the map" aria-busy className="h-48 w-full" />

function nodeStateOf({ nodeStatus, currentNodeId, nodeTone }: VisualMapProps): MapNodeState | undefined {
  if (!nodeStatus && !currentNodeId && !nodeTone) return undefined
  return { status: nodeStatus, current: currentNodeId, tone: nodeTone }
}

function MapView(props: VisualMapProps) {
  const { streaming = false, actions = true, openOnCanvas = true, fillHeight = false } = props
  const { narrowValue, narrowMaxPx = NARROW_MAX_PX, selectedNodeId, onNodePick, ownFullScreenButton = false } = props
  const isUnified = useUnifiedBlocks()
  const shownTheme = useThemeModeOrScope()
  const theme = props.theme ?? shownTheme
  const isFullScreen = useKindFullScreen().active
  const fills = fillHeight || isFullScreen
  const canvas = useRef<HTMLDivElement>(null)
  const width = useMapWidth(canvas)
  const isNarrow = narrowValue !== undefined && width > 0 && width <= narrowMaxPx
  const value = isNarrow ? narrowValue : props.value
  const map = useMemo(() => readVisualMap(value), [value])

  const engine = useMapEngine()
  const request = { engine, map, isStreaming: streaming, width }
  const { drawing, svg: drawn } = useDrawnMap({ ...request, theme, isUnified })
  const check = useLayoutCheck(request)
  const wide = useCleanDrawing(props.initialSvg, theme)
  const narrow = useCleanDrawing(props.narrowInitialSvg, theme)
  const fallbackSvg = useCleanDrawing(props.fallbackSvg, theme)
  const hasFailed = !streaming && drawing?.ok === false
  const shown = drawn ?? (hasFailed ? undefined : isNarrow ? narrow : wide)

  const [pickedNode, setPicked] = useState<PickedNode | null>(null)
  const [movesByFinger, setMovesByFinger] = useState(false)
  const oneFingerPan = !isUnified || fills || movesByFinger
  const pick = (node: PickedNode | null) => {
    setPicked(node)
    onNodePick?.(node)
  }
  const selectedId = selectedNodeId === undefined ? (pickedNode?.id ?? null) : selectedNodeId
  const { zoom, legend, controller } = useBoundMap({
    ...{ engine, canvas, fills, selectedId, oneFingerPan },
    svg: shown,
    nodeState: nodeStateOf(props),
    onPick: pick,
  })
  const opener = useMapCanvas(openOnCanvas)

  if (!map && !streaming) {
    return (
      <div data-visual-map="unreadable">
        <UnreadableArtifact
          canvasType="visual_map"
          reason="This visual map has no readable type or spec."
          source={artifactSourceText({ data: value, form: 'json' })}
        />
      </div>
    )
  }
  const checked = map && layoutCheckState(map, streaming, check, drawing?.ok ? drawing.fallbackWidth : undefined)
  const state = checked && demoteVerified(checked, map.issues, streaming ? undefined : drawing)
  const hasBothFaces = width === 0 && !drawn && wide !== undefined && narrow !== undefined
  return (
    <div
      className={cn(
        'flex min-w-0 flex-col gap-2',
        fillHeight && 'h-full',
        isFullScreen && !fillHeight && 'h-[calc(100dvh-5rem)]',
        !fills &&
          'in-data-wide-figures:ml-[calc(50%-min(50cqw-1rem,900px))] in-data-wide-figures:w-[max(100%,min(1800px,100cqw-2rem))]',
        props.className,
      )}
      data-visual-map={state?.state ?? 'checking'}
      data-visual-map-fit="contain"
      data-visual-map-box={fills ? 'fill' : 'inline'}
      data-wide-figure={flag(!fills)}
      data-visual-map-full={isFullScreen ? 'overlay' : undefined}
      data-visual-map-one-finger={isUnified ? (oneFingerPan ? 'map' : 'page') : undefined}
      data-visual-map-canvas-reachable={String(opener.isReachable)}
    >
      <div
        ref={canvas}
        className={cn('min-w-0', fills && 'min-h-0 flex-1 [&>div]:h-full', hasBothFaces && '@container')}
        data-visual-map-canvas=""
        data-visual-map-zoom={isZoomed(zoom) ? zoom.toFixed(2) : undefined}
      >
        {hasBothFaces ? (
          <WideNarrowFaces wide={wide} narrow={narrow} narrowMaxPx={narrowMaxPx} />
        ) : shown ? (
          <Markup svg={shown} />
        ) : (
          <Missing
            map={map}
            drawing={streaming ? undefined : drawing}
            hasNoEngine={engine === 'failed'}
            fallbackSvg={fallbackSvg}
            fallbackImageUrl={props.fallbackImageUrl}
          />
        )}
      </div>
      <div className="flex min-h-8 flex-wrap items-center gap-x-3 gap-y-1">
        {state && <LayoutChips state={state} isReviewSkipped={isUnified && map.reviewSkipped} />}
        {pickedNode && <PickedChip node={pickedNode} onClear={() => pick(null)} />}
        <MapLegend entries={legend} toneLegend={props.toneLegend} statusLabels={props.statusLabels} />
        <span className="ml-auto flex flex-wrap items-center gap-x-2">
          {shown && engine && engine !== 'failed' && (
            <ZoomControls
              zoom={zoom}
              controller={controller}
              oneFinger={
                isUnified && !fills
                  ? { isOn: movesByFinger, toggle: () => setMovesByFinger(!movesByFinger) }
                  : undefined
              }
            />
          )}
          {actions && map && (
            <MapActions
              {...{ map, value, fallbackSvg, opener }}
              frame={canvas}
              isDrawn={shown !== undefined}
              showsFullScreen={ownFullScreenButton}
            />
          )}
        </span>
      </div>
    </div>
  )
}

interface MissingProps {
  readonly map: VisualMapRecord | undefined
  readonly drawing: Drawing | undefined
  readonly hasNoEngine: boolean
  readonly fallbackSvg: string | undefined
  readonly fallbackImageUrl: string | undefined
}

/** In the place of a map that isn't drawn, or not yet. */
function Missing({ map, drawing, hasNoEngine, fallbackSvg, fallbackImageUrl }: MissingProps): ReactNode {
  if (hasNoEngine && fallbackSvg) {
    return (
      <div className="grid max-h-[80vh] place-items-center overflow-auto" data-visual-map-static="svg">
        <Markup svg={fallbackSvg} />
      </div>
    )
  }
  if (hasNoEngine && fallbackImageUrl) {
    return (
      <div data-visual-map-static="image">
        <ContentImage src={fallbackImageUrl} alt={(map && mapTitle(map)) ?? 'Visual map'} gate={false} block />
      </div>
    )
  }
  if (hasNoEngine) {
    return <Notice>The diagram engine could not be loaded here, so this map cannot be drawn.</Notice>
  }
  if (!map || !drawing || drawing.ok) return <MapSkeleton />
  const [first] = drawing.diagnostics
  const count = map.issues || drawing.diagnostics.length
  return (
    <div className="space-y-1 text-callout" data-visual-map-error="">
      <ReportBlockFailure
        blockType="visual_map"
        message={first?.message ?? 'map could not be drawn'}
        source={{ type: map.type, spec: map.spec }}
      />
      <Notice>
        This map could not be drawn
        {count > 0 && ` · ${count} ${count === 1 ? 'problem' : 'problems'}`}.
      </Notice>
      {first && <p className="text-footnote text-muted-foreground">{first.message}</p>}
    </div>
  )
}

const Notice = ({ children }: { readonly children: ReactNode }) => (
  <p className="text-callout text-muted-foreground">{children}</p>
)
