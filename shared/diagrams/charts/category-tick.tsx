import { flag } from '@quendal/design-system/attributes'
import { CHART_MUTED_COLOR } from './colors'
import { cutTickLabel, SLANT_DEGREES, slantedChars, TICK_LINE_PX, wrapTickLabel } from './tick-layout'

export interface CategoryTickProps {
  x?: number | string
  y?: number | string
  index?: number
  payload?: { readonly value?: unknown }
  /** The axis runs down the side. */
  across?: boolean
  /** How many letters a line holds. */
  chars: number
  /** Only every so many-th tick shows. */
  step?: number
  maxLines?: number
  slant?: boolean
}

const FONT_PX = 10
const LOOK = { fontSize: FONT_PX, fill: CHART_MUTED_COLOR, 'data-records-chart-tick': '' }

/** A category's name at its axis: in lines, or slanted and cut. */
export function CategoryTick({
  x = 0,
  y = 0,
  index = 0,
  payload,
  across = false,
  chars,
  step = 1,
  maxLines = 3,
  slant = false,
}: CategoryTickProps) {
  if (index % step !== 0) return null
  const label = String(payload?.value ?? '')
  const [left, top] = [Number(x), Number(y)]
  if (slant) {
    return (
      <text
        {...LOOK}
        data-records-chart-tick-slant={flag(true)}
        textAnchor="end"
        transform={`translate(${left}, ${top + 8}) rotate(-${SLANT_DEGREES})`}
      >
        <title>{label}</title>
        {cutTickLabel(label, Math.min(chars, slantedChars(left)))}
      </text>
    )
  }
  const lines = wrapTickLabel(label, chars, maxLines)
  const first = across ? top - ((lines.length - 1) * TICK_LINE_PX) / 2 + 3 : top + 10
  return (
    <text {...LOOK} textAnchor={across ? 'end' : 'middle'}>
      <title>{label}</title>
      {lines.map((line, position) => {
        const height = first + position * TICK_LINE_PX
        return (
          // Otherwise the lines of a name that reads from the right stand in the opposite order.
          <tspan key={height} x={across ? left - 4 : left} y={height} style={{ unicodeBidi: 'isolate' }}>
            {line}
          </tspan>
        )
      })}
    </text>
  )
}
