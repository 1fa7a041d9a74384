/*
 * Turns the state of a line into the SVG style it is drawn with. Several states can hold at once,
 * so the order of precedence matters: flowing comes before pending and pending before the pattern
 * for dashes, while failure decides colour and opacity.
 */
import { ownValue } from '@quendal/kit/own-value'
import type { CSSProperties } from 'react'
import { toneColor } from './tone-color'

/** How lines are drawn, on the canvas and in its legend. */
const LINE_STROKES = {
  width: 1.5,
  selectedWidth: 2.5,
  heavyWidth: 3,
  heavySelectedWidth: 4,
  dash: { solid: '', dashed: '7 5', dotted: '1 5' } as Readonly<Record<string, string>>,
  pendingDash: '4 4',
  flowDash: '8 5',
  emptyOpacity: 0.4,
  pendingOpacity: 0.6,
  failedOpacity: 0.9,
} as const

interface LineLook {
  readonly tone?: string
  readonly color?: string
  /** `solid`, `dashed` or `dotted`. */
  readonly pattern?: string
  readonly heavy?: boolean
  readonly selected?: boolean
  readonly pending?: boolean
  /** Nothing runs along it. */
  readonly empty?: boolean
  /** What runs along it: `flowing` and `failed` show. */
  readonly run?: string
}

export function edgeLineStyle({
  tone,
  color,
  pattern = 'solid',
  heavy = false,
  selected = false,
  pending = false,
  empty = false,
  run,
}: LineLook): CSSProperties {
  const strokes = LINE_STROKES
  const isFlowing = run === 'flowing'
  const isStrong = selected || isFlowing
  // `ownValue` keeps an inherited name such as `constructor` from passing for a pattern. An empty
  // dash is left out of the style.
  const dash = isFlowing ? strokes.flowDash : pending ? strokes.pendingDash : ownValue(strokes.dash, pattern)
  const widths = heavy ? [strokes.heavyWidth, strokes.heavySelectedWidth] : [strokes.width, strokes.selectedWidth]
  // Failure is spread after pending, so 0.9 replaces 0.6. `strokeOpacity` is separate and
  // multiplies: an empty, pending line shows at 0.4 × 0.6 = 0.24.
  return {
    stroke: run === 'failed' ? toneColor('destructive') : toneColor(tone, color),
    strokeWidth: widths[isStrong ? 1 : 0],
    strokeLinecap: 'round',
    ...(dash && { strokeDasharray: dash }),
    strokeOpacity: empty ? strokes.emptyOpacity : 1,
    ...(pending && { opacity: strokes.pendingOpacity }),
    ...(run === 'failed' && { opacity: strokes.failedOpacity }),
  }
}
