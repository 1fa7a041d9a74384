import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { CopiedCheck, useCopyFlash } from '@quendal/design-system/copy-flash'
import { Skeleton } from '@quendal/design-system/loaders'
import { CopyGlyph, MaximizeGlyph } from '@quendal/icons/glyphs'
import { notifyCopyResult, useClipboard } from '@quendal/kit/clipboard'
import { clientLazy } from '@quendal/kit/lazy'
import { ownValue } from '@quendal/kit/own-value'
import { useBlockEdit } from '@quendal/rich-content/artifacts/fields/block-edit'
import { BlockControlsSlot } from '@quendal/rich-content/artifacts/fields/controls-slot'
import { InlineControlField, InlineRowPopover } from '@quendal/rich-content/artifacts/fields/inline-fields'
import type { BlockControlsModel } from '@quendal/rich-content/artifacts/fields/use-block-controls'
import { useBlockControlsFor } from '@quendal/rich-content/artifacts/fields/use-block-controls-for'
import { useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { KindFullScreenButton, useKindFullScreen } from '@quendal/rich-content/blocks/full-screen'
import { BlockHeaderRowBase } from '@quendal/rich-content/blocks/header/block-header-row'
import { useBlockMenuRows } from '@quendal/rich-content/blocks/menu/scope'
import { chartFrameForPresentation, useCanvasPresentation } from '@quendal/rich-content/canvas'
import { type ChartSpec, parseChartSource } from '@quendal/rich-content/figures/chart-spec'
import { type MouseEvent, useMemo, useRef, useState } from 'react'
import { ChartFailureCard } from './chart-failure-card'

const ChartCanvas = clientLazy(() => import('@quendal/diagrams/chart-canvas'), {
  loading: () => <Skeleton height="fill" />,
})

/** A chart that mixes several types is called only "Chart". */
const CHART_TYPE_LABELS: Readonly<Record<string, string>> = {
  bar: 'Bar chart',
  line: 'Line chart',
  area: 'Area chart',
  pie: 'Pie chart',
  scatter: 'Scatter chart',
}

const HEIGHT_PX = 340

interface ChartArtifactViewProps {
  content?: string
  isStreamActive?: boolean
  className?: string
}

/** The chart under its header, or what is wrong with its text. */
export function ChartArtifactView({ content = '', isStreamActive = false, className }: ChartArtifactViewProps) {
  const source = content.trim()
  const read = useMemo(() => (isStreamActive ? undefined : parseChartSource(source)), [source, isStreamActive])
  const spec = read && !('error' in read) ? read : undefined
  const typeLabel = ownValue(CHART_TYPE_LABELS, spec?.type) ?? 'Chart'
  const title = spec?.title ?? typeLabel

  const { actions, selected } = useBlockActions()
  const controls = useBlockControlsFor('chart', content, useBlockEdit())
  const presentation = useCanvasPresentation()
  const fullScreen = useKindFullScreen()
  const { copyText } = useClipboard({ notify: notifyCopyResult })
  const { copied, copies, flash } = useCopyFlash()
  const [showSource, setShowSource] = useState(false)
  async function copy(): Promise<void> {
    if (await copyText(source, undefined, "Couldn't copy the chart source")) flash()
  }
  const canGrow = spec !== undefined && !presentation && fullScreen.available && !fullScreen.active
  useBlockMenuRows([
    canGrow && { id: 'fullscreen', label: 'Full screen', icon: MaximizeGlyph, run: fullScreen.open },
    !isStreamActive && { id: 'copy', label: 'Copy block', icon: CopyGlyph, run: () => void copy() },
  ])

  const copyName = copied ? 'Copied' : 'Copy chart source'
  return (
    <div className={cn('min-w-0 rounded-lg', selected && 'ring-1 ring-primary', className)}>
      <BlockHeaderRowBase
        look="kind"
        title={
          <InlineControlField controls={controls} fieldKey="title" value={spec?.title ?? ''}>
            {title}
          </InlineControlField>
        }
        typeLabel={title === typeLabel ? undefined : typeLabel}
        streaming={isStreamActive && 'building…'}
        actions={
          !isStreamActive && (
            <>
              <Button
                variant="quiet"
                icon={copied ? <CopiedCheck copies={copies} className="text-success-ink" /> : <CopyGlyph />}
                aria-label={copyName}
                title={copyName}
                onClick={copy}
              />
              <BlockControlsSlot controls={controls} title={title} />
            </>
          )
        }
        hostActions={actions}
        fullScreen={spec && !presentation && <KindFullScreenButton />}
      />
      {isStreamActive && (
        <div aria-busy="true" className="flex flex-col gap-2 py-2">
          <Skeleton height="glyph" width="1/3" />
          <Skeleton height="9xl" />
        </div>
      )}
      {read && 'error' in read && (
        <ChartFailureCard
          error={read.error}
          source={source}
          show={showSource}
          onToggle={() => setShowSource(!showSource)}
        />
      )}
      {spec && <ChartFrame spec={spec} controls={controls} isFullScreen={fullScreen.active} />}
    </div>
  )
}

interface ChartFrameProps {
  spec: ChartSpec
  controls: BlockControlsModel | undefined
  isFullScreen: boolean
}

interface LegendEdit {
  readonly row: number
  readonly x: number
  readonly y: number
}

/** Gives the drawing its size. A press on a pie's legend opens the fields of that row. */
function ChartFrame({ spec, controls, isFullScreen }: ChartFrameProps) {
  const presentation = useCanvasPresentation()
  const pane = useMemo(() => chartFrameForPresentation(presentation, spec.type), [presentation, spec.type])
  const frame = useRef<HTMLDivElement>(null)
  const [edited, setEdited] = useState<LegendEdit>()
  const canEditLegend = controls?.inline(spec.pie?.labelKey ?? '') !== undefined
  // One for all draws: with another one the chart would be drawn anew.
  const [onLegendItem] = useState(() => (row: number, event: MouseEvent) => {
    const box = frame.current?.getBoundingClientRect()
    if (!box) return
    // A press by keyboard has no position: the fields then open below the entry.
    const entry = event.currentTarget.getBoundingClientRect()
    const [x, y] = event.detail === 0 ? [entry.left, entry.bottom] : [event.clientX, event.clientY]
    setEdited({ row, x: x - box.left, y: y - box.top })
  })
  return (
    <div
      ref={frame}
      data-chart-legend={pane?.legend ?? 'default'}
      data-chart-bars={pane?.horizontalBars ? 'horizontal' : 'vertical'}
      className="relative w-full"
      style={{ height: pane ? pane.height : isFullScreen ? '70dvh' : `${HEIGHT_PX / 16}rem` }}
    >
      <ChartCanvas spec={spec} paneLayout={pane} {...(canEditLegend && { onLegendItem })} />
      {edited && controls && (
        <InlineRowPopover
          controls={controls}
          rowsKey="rows"
          index={edited.row}
          at={edited}
          onClose={() => setEdited(undefined)}
        />
      )}
    </div>
  )
}
