/*
 * Draws values as bars from left to right, with the first and last period named below. The drawing
 * is stretched to the width of the card, so the horizontal numbers are proportions and not pixels.
 * The values must be normalized and not empty, which holds when the card is filled.
 */
import type { SummaryTrend } from './body'
import { CHART } from './heights'

/**
 * A step is a bar of 8 and a gap of 4. The last gap is left off the drawing, so two bars span 2 *
 * 12 - 4 = 20.
 */
const STEP = 12
const BAR = 8

export function SummaryTrendBody({ body, title }: { body: SummaryTrend; title: string }) {
  const { values, from, to, label = title } = body
  const highest = Math.max(...values)
  // The highest value fills the chart. If none is above 0, dividing by 1 avoids 0 / 0 and keeps
  // negative values negative, so they end up at 0 below.
  const top = highest > 0 ? highest : 1
  return (
    <div data-summary-card-trend="">
      <svg
        role="img"
        aria-label={`${label}, ${from} to ${to}`}
        viewBox={`0 0 ${STEP * values.length - (STEP - BAR)} ${CHART}`}
        preserveAspectRatio="none"
        className="block h-32 w-full text-primary"
      >
        {values.map((value, index) => {
          // For 50 and 200 the top is 200, and the bars are 32 and 128 high. SVG allows no
          // negative height, so a value below zero gets a bar of 0.
          const height = Math.max(0, (value / top) * CHART)
          const isLast = index === values.length - 1
          return (
            <rect
              // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place in time.
              key={index}
              data-summary-card-bar=""
              data-current={isLast ? '' : undefined}
              x={STEP * index}
              y={CHART - height}
              width={BAR}
              height={height}
              rx={1}
              fill="currentColor"
              fillOpacity={isLast ? 1 : 0.75}
            />
          )
        })}
      </svg>
      <div className="mt-2 flex justify-between gap-3 text-footnote text-muted-foreground tabular-nums">
        <span className="truncate">{from}</span>
        <span className="truncate">{to}</span>
      </div>
    </div>
  )
}
