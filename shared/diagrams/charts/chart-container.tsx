import { cn } from '@quendal/design-system/cn'
import { type CSSProperties, type ReactNode, useId } from 'react'
import { textScale, USUAL_TEXT_PX } from '../text-scale'
import { chartColorVars } from './colors'
import type { SeriesConfig } from './points'
import { useChartSize } from './use-chart-size'

export interface ChartContainerProps {
  config: SeriesConfig
  /** In pixels at the usual text size, or all of the parent's. */
  height: number | 'fill'
  width?: number
  className?: string
  children: (width: number, height: number) => ReactNode
}

// The library lays out from the left, and anchors its texts so, also on pages that read from the right.
const LIBRARY_PARTS = `
  [&_.recharts-surface]:[direction:ltr]
  [&_.recharts-cartesian-grid_line]:stroke-border/50
  [&_.recharts-curve.recharts-tooltip-cursor]:stroke-border
  [&_.recharts-rectangle.recharts-tooltip-cursor]:fill-muted
  [&_.recharts-layer]:outline-none [&_.recharts-sector]:outline-none [&_.recharts-surface]:outline-none
  has-[.recharts-surface:focus-visible]:outline-3 has-[.recharts-surface:focus-visible]:outline-primary/25`

const rem = (px: number) => `${px / USUAL_TEXT_PX}rem`

/** Inside the enlarged drawing these would otherwise follow the text size a second time. */
const USUAL_SIZES = {
  '--spacing': '4px',
  '--text-footnote': '12px',
  '--text-footnote--line-height': '16px',
} as CSSProperties

/**
 * Gives a chart its size. The library lays its texts out in pixels, so with a larger text size the whole drawing is laid
 * out at the usual one and then enlarged.
 */
export function ChartContainer({ config, height, width, className, children }: ChartContainerProps) {
  const id = useId().replaceAll(':', '')
  const size = useChartSize()
  const scale = textScale()
  const drawn = {
    width: width ?? Math.round(size.width / scale),
    height: height === 'fill' ? Math.round(size.height / scale) : height,
  }
  return (
    <div
      ref={size.ref}
      data-chart={`records-chart-${id}`}
      className={cn('relative w-full min-w-0 rounded-md', LIBRARY_PARTS, className)}
      style={{
        height: height === 'fill' ? '100%' : rem(height),
        ...(width !== undefined && { width: rem(width) }),
        ...chartColorVars(config),
      }}
    >
      {/* Out of the flow, or a chart as high as its parent would hold the parent at that height. */}
      <div
        className="absolute top-0 left-0 origin-top-left"
        style={{ ...drawn, ...USUAL_SIZES, ...(scale !== 1 && { transform: `scale(${scale})` }) }}
      >
        {size.isMeasured && children(drawn.width, drawn.height)}
      </div>
    </div>
  )
}
