/*
 * Draws the glyphs that the built page has of its own, each as shapes inside IconBase. Discs and
 * closed paths take the text's colour from the fill set there, while open lines spread LINE to
 * switch to a stroke. Props are spread last, so a caller can override a glyph's view box or tight
 * box.
 */
import { textOf } from '@quendal/kit/unknown-value'
import type { Dot } from '../app-icons/drawing'
import { ORVEK_MARK } from '../app-icons/orvek-mark'
import { type BaseGlyphProps, IconBase } from './icon-base'

/**
 * Without its own fill of none, a line would inherit the base's fill and be painted as an area.
 */
const LINE = { fill: 'none', stroke: 'currentColor', strokeWidth: 2 } as const

/**
 * The centre is the key, so two dots of one list must not share a centre.
 */
const discs = (dots: readonly Dot[]) => dots.map(([x, y, r]) => <circle key={`${x} ${y}`} cx={x} cy={y} r={r} />)

/** Four discs that touch the margin of the grid: right, left, below, above. */
function nodes(distance: number, radius: number) {
  // Distance and radius add up to 10 for both callers, which puts the outer edges at 2 and 22.
  const [far, near] = [12 + distance, 12 - distance]
  return discs([
    [far, 12, radius],
    [near, 12, radius],
    [12, far, radius],
    [12, near, radius],
  ])
}

export function NodeRaysGlyph(props: BaseGlyphProps) {
  return (
    <IconBase tightBox="2 2 20 20" {...props}>
      {nodes(8, 2)}
      <path {...LINE} d="M14.65 9.35l4.4-4.4M9.35 9.35l-4.4-4.4M14.65 14.65l4.4 4.4M9.35 14.65l-4.4 4.4" />
    </IconBase>
  )
}

/**
 * The count is taken out of the props so that it does not reach the SVG element as an attribute.
 */
export function NodeRaysCountGlyph({ count, ...props }: BaseGlyphProps & { count: unknown }) {
  // The length of the text picks the size: 7 is set at 13, 42 at 11.6 and 128 at 9. From two
  // characters on, the width is forced to 10.6, which fits between the side nodes' inner edges at
  // 5.2 and 18.8. A single digit is exempt, since it would be stretched.
  const text = textOf(count)
  return (
    <IconBase {...props}>
      {nodes(8.4, 1.6)}
      <path {...LINE} strokeLinecap="round" d="M17.4 6.6l1.9-1.9M6.6 6.6 4.7 4.7M17.4 17.4l1.9 1.9M6.6 17.4l-1.9 1.9" />
      <text
        x={12}
        y={text.length > 2 ? 15.3 : 16.1}
        textAnchor="middle"
        fontFamily="-apple-system, Helvetica, Arial, sans-serif"
        fontWeight={800}
        fontSize={text.length > 2 ? 9 : text.length > 1 ? 11.6 : 13}
        {...(text.length > 1 && { textLength: 10.6, lengthAdjust: 'spacingAndGlyphs' })}
      >
        {text}
      </text>
    </IconBase>
  )
}

export function BulbSparkGlyph(props: BaseGlyphProps) {
  // The bulb is centred on x = 9, not 12, which leaves the right side to the sparks.
  return (
    <IconBase {...props}>
      <path d="M5.26 16a7.5 7.5 0 1 1 7.48 0zM5 17h8v2H5zM7 20h4a2 2 0 0 1-4 0z" />
      <path d="m22 6 .62 1.38L24 8l-1.38.62L22 10l-.62-1.38L20 8l1.38-.62zM19 0l.94 2.06L22 3l-2.06.94L19 6l-.94-2.06L16 3l2.06-.94z" />
    </IconBase>
  )
}

export function CubeFrameGlyph(props: BaseGlyphProps) {
  // The frame's lines run at 3 and 21 with a width of 2, so their outer edges match the tight box
  // at 2 and 22.
  return (
    <IconBase tightBox="2 2 20 20" {...props}>
      <path d="m12 4.8 6.3 3.5L12 11.8 5.7 8.3zM5 9.5l6.3 3.5v7.2L5 16.6zM19 9.5v7.1l-6.3 3.6V13z" />
      <path
        {...LINE}
        d="M3 7V3.5a.5.5 0 0 1 .5-.5H7M17 3h3.5a.5.5 0 0 1 .5.5V7M21 17v3.5a.5.5 0 0 1-.5.5H17M7 21H3.5a.5.5 0 0 1-.5-.5V17"
      />
    </IconBase>
  )
}

export function TwinPeaksGlyph(props: BaseGlyphProps) {
  // The tight box follows the outermost points of the paths, 3 to 29.6 across, and has to change
  // with them.
  return (
    <IconBase viewBox="0 0 32 32" tightBox="3 2.4 26.6 26.6" {...props}>
      <path d="M15.5 2.4 25.6 19.3l2.05-3.45L29.6 17l-4 6.8L15.5 6.95 5 25.15 3 24z" />
      <path d="M15.5 10.4 26.3 29h-2.65L15.5 15l-4.7 8.15L8.8 22z" />
    </IconBase>
  )
}

/** It stands among line icons, and so gets a stroke width, which it does not use. */
export function ListRowsGlyph({ strokeWidth: _dropped, ...props }: BaseGlyphProps) {
  // Each bar starts 2 above the row's centre and is 4 high, so it lines up with its disc.
  return (
    <IconBase {...props}>
      {[5, 12, 19].map((y) => (
        <g key={y}>
          <circle cx={5} cy={y} r={2.5} />
          <rect x={10} y={y - 2} width={11} height={4} rx={2} />
        </g>
      ))}
    </IconBase>
  )
}

/** The product's mark, as in the application's icon. */
export function OrvekLogo(props: BaseGlyphProps) {
  // The stroke width comes after the spread and so replaces the 2 of LINE with the mark's own 2.6.
  return (
    <IconBase {...props}>
      <path {...LINE} strokeWidth={ORVEK_MARK.tile[3]} strokeLinecap="round" d={ORVEK_MARK.s} />
      {discs([...ORVEK_MARK.f, ORVEK_MARK.n])}
    </IconBase>
  )
}
