interface TwoToneSnakeGlyphProps {
  size?: number
  className?: string
  primaryColor?: string
  secondaryColor?: string
  strokeWidth?: number
}

const HALVES = [
  { id: 'ov-code-py-top', y: 0 },
  { id: 'ov-code-py-bottom', y: 12 },
] as const

/** One snake; the other is the same, turned around. */
const SNAKE =
  'M13 8H6a3 3 0 0 0-3 3v2a3 3 0 0 0 3 3h1.5M8 8V5.5A2.5 2.5 0 0 1 10.5 3h3A2.5 2.5 0 0 1 16 5.5V9a3 3 0 0 1-3 3h-2'

/** Two snakes around each other, the upper half in one colour and the lower in another. */
export function TwoToneSnakeGlyph({
  size = 18,
  className,
  primaryColor = '#4B8BBE',
  secondaryColor = '#FFD43B',
  strokeWidth = 2,
}: TwoToneSnakeGlyphProps) {
  return (
    <svg
      aria-hidden
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
      className={className}
    >
      {HALVES.map(({ id, y }, index) => (
        <g key={id} stroke={index === 0 ? primaryColor : secondaryColor}>
          <clipPath id={id}>
            <rect x={0} y={y} width={24} height={12} />
          </clipPath>
          <g clipPath={`url(#${id})`}>
            <path d={SNAKE} />
            <path d={SNAKE} transform="rotate(180 12 12)" />
          </g>
        </g>
      ))}
    </svg>
  )
}
