/*
 * Draws a foldable legend: a header button, and under it one row for each item with a small sample
 * of its look. Whether it is open belongs to the caller, which gets the wanted state through
 * `onOpenChange` and passes it back. An item's swatch picks an area, a dot or a line, coloured
 * through the shared tint, tone and line helpers.
 */
import { Button } from '@quendal/design-system/control-button'
import { ChevronDownGlyph } from '@quendal/icons/glyphs'
import { frameTint } from '../information/tints'
import { edgeLineStyle } from '../lines/edge-line-style'
import { toneColor } from '../lines/tone-color'
import type { LegendItem } from './chrome'

interface GraphLegendProps {
  readonly title?: string
  readonly items: readonly LegendItem[]
  readonly open: boolean
  onOpenChange(open: boolean): void
}

/**
 * The toolbar's legend switch uses this too, so both give the same kind of tip: an open `Legend`
 * reads `Hide the legend`.
 */
export const legendTip = (title: string, open: boolean): string =>
  `${open ? 'Hide' : 'Show'} the ${title.toLowerCase()}`

export function GraphLegend({ title = 'Legend', items, open, onOpenChange }: GraphLegendProps) {
  // The corner panel also renders this when it only has a minimap to show, so no items must mean
  // no box.
  if (items.length === 0) return null
  return (
    <div
      className="nopan nowheel flex min-h-10 max-w-60 flex-col overflow-y-auto rounded-lg border bg-card p-1 shadow-sm"
      data-graph-legend
      data-no-pan
    >
      <Button
        variant="quiet"
        placement="toolbar"
        contentAlign="between"
        aria-expanded={open}
        title={legendTip(title, open)}
        iconEnd={<ChevronDownGlyph size={14} className={open ? undefined : '-rotate-90'} />}
        onClick={() => onOpenChange(!open)}
      >
        {title}
      </Button>
      {open && (
        <ul className="flex flex-col gap-1.5 px-2 py-1.5 text-footnote">
          {items.map((item) => (
            <li key={item.id} className="flex items-center gap-2" title={item.description}>
              <span className="grid w-7 shrink-0 place-items-center">
                <LegendSwatch {...item} />
              </span>
              {item.glyph}
              <span dir="auto" className={item.unused ? 'text-muted-foreground' : undefined}>
                {item.label}
              </span>
            </li>
          ))}
        </ul>
      )}
    </div>
  )
}

/**
 * Centred at 4 and 24, the dots reach from 1 to 27 and stay inside the 28 px drawing.
 */
const DOT_RADIUS = 3

function LegendSwatch({ swatch, frameColor, tone, color, pattern, heavy, directed, twoWay }: LegendItem) {
  // An area takes its colour from `frameColor` alone; `tone` and `color` count only for dots and
  // lines.
  if (swatch === 'area') {
    return (
      <span
        aria-hidden
        className="h-2.5 w-4 shrink-0 rounded-sm border-2"
        style={frameTint(frameColor)}
        data-graph-legend-area={frameColor ?? 'purple'}
      />
    )
  }
  const fill = toneColor(tone, color)
  if (swatch === 'dot') {
    return <span aria-hidden className="size-2.5 shrink-0 rounded-full" style={{ backgroundColor: fill }} />
  }
  // Two ways win over one: with both set, there are dots at the ends and no arrowhead. A line with
  // an arrowhead stops at 21, just inside the head that begins at 20, so no gap shows and the line
  // does not stick out of the tip at 27.
  const isArrow = directed && !twoWay
  return (
    <svg
      aria-hidden
      width={28}
      height={10}
      className="shrink-0"
      data-graph-legend-directed={isArrow ? '' : undefined}
      data-graph-legend-two-way={twoWay ? '' : undefined}
    >
      <line
        x1={twoWay ? 4 : 2}
        x2={twoWay ? 24 : isArrow ? 21 : 26}
        y1={5}
        y2={5}
        style={edgeLineStyle({ tone, color, pattern, heavy, selected: !heavy })}
      />
      {isArrow && <path d="M20 1.5 L27 5 L20 8.5 Z" style={{ fill }} />}
      {twoWay && [4, 24].map((x) => <circle key={x} cx={x} cy={5} r={DOT_RADIUS} style={{ fill }} />)}
    </svg>
  )
}
