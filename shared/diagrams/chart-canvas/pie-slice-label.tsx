import type { PieLabelRenderProps } from 'recharts'

const LEAST_SHARE = 0.06
/** Where the text stands, as a part of the way from the inner to the outer edge. */
const AT = 0.62

interface PieSliceLabelProps extends PieLabelRenderProps {
  readonly words: string
}

/** What is written into a slice. A narrow one has no room for it. */
export function PieSliceLabel(props: PieSliceLabelProps) {
  const { cx, cy, midAngle = 0, innerRadius, outerRadius, percent = 0, words } = props
  const [inner, outer] = [Number(innerRadius), Number(outerRadius)]
  // If this answered nothing, the library would draw a text of its own.
  if (percent < LEAST_SHARE || outer === 0) return <g />
  const angle = (midAngle * Math.PI) / 180
  const radius = inner + (outer - inner) * AT
  return (
    <text
      data-pie-label=""
      x={cx + Math.cos(angle) * radius}
      y={cy - Math.sin(angle) * radius}
      textAnchor="middle"
      dominantBaseline="central"
      fill="#fff"
      fontSize={11}
      fontWeight={600}
    >
      {words}
    </text>
  )
}
