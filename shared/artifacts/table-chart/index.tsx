import { ChatClamp } from '@quendal/design-system/chat-clamp'
import { cn } from '@quendal/design-system/cn'
import { Button, ControlRow } from '@quendal/design-system/control-button'
import { SegmentedControl } from '@quendal/design-system/control-tabs'
import { Skeleton } from '@quendal/design-system/loaders'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import { XGlyph } from '@quendal/icons/glyphs'
import { clientLazy } from '@quendal/kit/lazy'
import { ownValue } from '@quendal/kit/own-value'
import { InlineTitle } from '@quendal/rich-content/blocks/header/inline-title'
import {
  chartableTypes,
  chartNotice,
  type TableChartPanelProps,
  tableToChartSpec,
} from '@quendal/rich-content/figures/table-chart'
import { useEffect, useMemo, useRef, useState } from 'react'
import { CHART_TYPE_LOOKS } from './chart-types'

const ChartCanvas = clientLazy(() => import('@quendal/diagrams/chart-canvas'), {
  loading: () => <Skeleton height="fill" />,
})

/** A notice of a few words is read whole, also in large text; one that names hundreds of rows is cut. */
const NOTICE_PX = { maxHeight: 72, foldAbove: 144 }

/** A table as a chart, in the form that fits it until another one is chosen, with what that leaves out. */
export function TableChartPanel({ table, title, onClose, className }: TableChartPanelProps) {
  const [chosen, setChosen] = useState<string>()
  const spec = useMemo(() => tableToChartSpec(table, chosen), [table, chosen])
  const notice = useMemo(() => chartNotice(table, chosen), [table, chosen])
  const types = useMemo(() => chartableTypes(table), [table])
  const panel = useRef<HTMLDivElement>(null)
  const wasAskedFor = onClose !== undefined
  useEffect(() => {
    // It stands below all rows of a long table: whoever pressed "Chart this" would else see nothing happen.
    if (!wasAskedFor) return
    panel.current?.scrollIntoView({ block: 'nearest', behavior: prefersReducedMotion() ? 'auto' : 'smooth' })
  }, [wasAskedFor])
  if (!spec) return null
  const words = `${ownValue(CHART_TYPE_LOOKS, spec.type)?.label} chart`
  return (
    <div ref={panel} data-find-ignore="" className={cn('my-3 flex min-w-0 flex-col gap-2', className)}>
      <div className="flex min-w-0 flex-wrap items-center justify-between gap-2">
        <span className="wrap-anywhere min-w-0 grow basis-32 font-medium text-callout">
          <InlineTitle text={title || words} />
        </span>
        <ControlRow nowrap>
          <SegmentedControl
            aria-label="Chart type"
            // When the chosen type no longer fits the table, the table's own type shows.
            value={types.find((type) => type === chosen) ?? spec.type}
            onValueChange={setChosen}
            data={types.map((type) => {
              const { label, Glyph } = CHART_TYPE_LOOKS[type]
              return { value: type, label: <Glyph />, ariaLabel: `${label} chart`, title: `${label} chart` }
            })}
          />
          {onClose && (
            <Button variant="quiet" icon={<XGlyph />} aria-label="Close chart" title="Close chart" onClick={onClose} />
          )}
        </ControlRow>
      </div>
      {notice && (
        <ChatClamp {...NOTICE_PX} toggleBelowText>
          <p role="status" className="wrap-anywhere text-footnote text-muted-foreground">
            {notice}
          </p>
        </ChatClamp>
      )}
      <div className="h-[18.75rem] w-full">
        <ChartCanvas spec={spec} />
      </div>
    </div>
  )
}

export default TableChartPanel
