import { FIRST_BASELINE_PX, NEXT_BASELINE_PX, TILT, tiltedLabelText, wrapAxisLabel } from './category-labels'

interface AxisTickProps {
  x: number
  y: number
  label: string
  /** In which the name is wrapped. */
  band: number
  tilted: boolean
  color: string
}

/** The name of one category: in lines centred under its place, or tilted up to it. */
export function AxisTick({ x, y, label, band, tilted, color }: AxisTickProps) {
  if (tilted) {
    return (
      <text
        x={x}
        y={y + FIRST_BASELINE_PX}
        transform={`rotate(${TILT} ${x} ${y})`}
        textAnchor="end"
        fontSize={12}
        fill={color}
      >
        {tiltedLabelText(label)}
      </text>
    )
  }
  return (
    <text x={x} y={y} textAnchor="middle" fontSize={12} fill={color}>
      {wrapAxisLabel(label, band).map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two lines may say the same, and none has a state.
        <tspan key={index} x={x} y={y + FIRST_BASELINE_PX + index * NEXT_BASELINE_PX}>
          {line}
        </tspan>
      ))}
    </text>
  )
}
