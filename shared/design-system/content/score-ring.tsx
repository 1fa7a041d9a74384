/*
 * Draws a score as a ring with its number inside, and offers the matching colour classes for use
 * elsewhere. A score is first turned into a percentage, and the percentage into one of four bands,
 * which picks the colours in the ring and in both class helpers. The arc follows the percentage,
 * while the text shows the score as it was given. The look "lighthouse" has its own colours and
 * sets the label below the ring.
 */
import type { Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import type { CSSProperties } from 'react'

/**
 * Lowest percentages of their bands, both inclusive. The good limit is tested first, so it should
 * not lie below the warning limit.
 */
interface ScoreThresholds {
  readonly good: number
  readonly warning: number
}

/**
 * With these, 75 is good, 74.9 and 50 are warnings, and 49 is bad.
 */
export const DEFAULT_SCORE_THRESHOLDS: ScoreThresholds = { good: 75, warning: 50 }

type Band = 'good' | 'warning' | 'bad' | 'none'

const COLORS: Readonly<Record<Band, string>> = {
  good: 'text-success-ink',
  warning: 'text-warning-ink',
  bad: 'text-destructive-ink',
  none: 'text-muted-foreground',
}

const BACKGROUNDS: Readonly<Record<Band, string>> = {
  good: 'bg-success',
  warning: 'bg-warning',
  bad: 'bg-destructive',
  none: 'bg-muted-foreground/30',
}

/** The stroke and the ink of the look "lighthouse". */
const LIGHTHOUSE: Readonly<Record<Band, { readonly stroke: string; readonly ink: string }>> = {
  good: { stroke: 'text-[#0c6]', ink: 'text-[#080] dark:text-[#0c6]' },
  warning: { stroke: 'text-[#fa3]', ink: 'text-[#c30] dark:text-[#fa3]' },
  bad: { stroke: 'text-[#f33]', ink: 'text-[#c00] dark:text-[#f33]' },
  none: { stroke: 'text-muted-foreground', ink: 'text-muted-foreground' },
}

function bandOf(percent: number | null, { good, warning }: ScoreThresholds): Band {
  // Catches missing scores and also the NaN or Infinity that comes from an outOf of 0.
  if (percent === null || !Number.isFinite(percent)) return 'none'
  if (percent >= good) return 'good'
  return percent >= warning ? 'warning' : 'bad'
}

export const scoreRingColorClasses = (percent: number | null, thresholds = DEFAULT_SCORE_THRESHOLDS): string =>
  COLORS[bandOf(percent, thresholds)]

export const scoreAccentBgClasses = (percent: number | null, thresholds = DEFAULT_SCORE_THRESHOLDS): string =>
  BACKGROUNDS[bandOf(percent, thresholds)]

export interface ScoreRingProps {
  /** Null for none. */
  pct: number | null
  /**
   * The score that fills the ring. Thresholds apply after the division: 4 out of 5 is 80 percent
   * and good by default.
   */
  outOf?: number
  /**
   * Width and height in pixels. Below 96 the caption inside the ring is left out.
   */
  size?: number
  /** The width of the line in a ring that is 100 wide. */
  strokeWidth?: number
  label?: string
  /**
   * Follows the given score, not the percentage: 4 with the suffix "/5" reads "4/5".
   */
  suffix?: string
  thresholds?: ScoreThresholds
  variant?: Word<'default' | 'lighthouse'>
  /**
   * Picks the track's colour in the default look; "lighthouse" draws its own faint disc instead.
   */
  track?: Word<'muted' | 'score'>
  /** Says nothing, where the score stands in words beside it. */
  decorative?: boolean
  /**
   * Turns off the computed font size, so these classes have to set one if the inherited size does
   * not fit.
   */
  valueClassName?: string
  className?: string
}

/** The track of a low score can be given a colour of its own. */
function trackStyle(isLow: boolean): CSSProperties {
  // The alpha for low scores falls back to the general track alpha, and then to 0.35.
  return isLow
    ? {
        color: 'var(--score-ring-low-track, hsl(var(--destructive-ink)))',
        opacity: 'var(--score-ring-low-track-alpha, var(--score-ring-track-alpha, 0.35))',
      }
    : { opacity: 'var(--score-ring-track-alpha, 0.35)' }
}

const TRACKS = { muted: 'muted', score: 'score' } as const

export function ScoreRing(props: ScoreRingProps) {
  const {
    pct,
    outOf = 100,
    size = 112,
    strokeWidth = 8,
    label,
    suffix = '%',
    thresholds = DEFAULT_SCORE_THRESHOLDS,
  } = props
  // Multiplying first keeps whole scores exact: 29 / 100 * 100 gives 28.999999999999996, which
  // would miss a limit of 29.
  const percent = pct === null ? null : (pct * 100) / outOf
  const isScored = percent !== null && Number.isFinite(percent)
  const band = bandOf(percent, thresholds)
  const isLighthouse = props.variant === 'lighthouse'
  // An unknown word falls back to the muted track.
  const track = ownValue(TRACKS, props.track) ?? 'muted'
  const isTinted = isLighthouse || track === 'score'

  // A stroke is centred on its path, so half of it is taken off to stay inside the box: width 8
  // gives radius 46.
  const radius = 50 - strokeWidth / 2
  const circumference = 2 * Math.PI * radius
  // Only the arc is limited: a score of 120 fills the ring and still reads "120%".
  const shown = isScored ? Math.min(100, Math.max(0, percent)) : 0
  const circle = { cx: 50, cy: 50, r: radius, strokeWidth, stroke: 'currentColor' }
  // The hole's diameter in pixels, without the stroke on either side. Size 112 with stroke 8 gives
  // 94.08, hence a text width of 77 and a font size of 28.
  const inner = size * (1 - strokeWidth / 50)
  const numbers: readonly string[] = label?.match(/\d+(?:\.\d+)?/g) ?? []
  // The label "Top 75" already says a score of 75, so the caption is dropped. Whole numbers are
  // compared, so "175" does not match; the sign is removed because the pattern never picks one up.
  const saysNumber = isScored && numbers.includes(String(Math.abs(pct ?? 0)))
  const hasCaption = !isLighthouse && label && size >= 96 && !saysNumber
  const score = isScored ? `${pct} out of ${outOf}` : 'not available'

  // One dash as long as the circle is shifted to leave the score's share: at 75 percent a quarter
  // of about 289 is hidden. The quarter turn back makes the arc start at the top, as SVG circles
  // start at the right. Screen readers get the single label of the outer span, so the parts inside
  // are hidden from them.
  const ring = (
    <span
      {...(props.decorative ? { 'aria-hidden': true } : { role: 'img', 'aria-label': `${label || 'Score'}: ${score}` })}
      className={cn('relative inline-flex shrink-0 items-center justify-center', !isLighthouse && props.className)}
      style={{ width: size, height: size }}
    >
      <svg
        aria-hidden="true"
        viewBox="0 0 100 100"
        className={cn('absolute inset-0 size-full -rotate-90', isLighthouse ? LIGHTHOUSE[band].stroke : COLORS[band])}
      >
        <circle
          {...circle}
          data-score-ring-track={track}
          fill={isLighthouse ? 'currentColor' : 'none'}
          className={isTinted ? undefined : 'text-muted'}
          style={isLighthouse ? { opacity: 0.1 } : isTinted ? trackStyle(band === 'bad') : undefined}
        />
        {isScored && (
          <circle
            {...circle}
            fill="none"
            strokeLinecap="round"
            strokeDasharray={circumference}
            strokeDashoffset={circumference * (1 - shown / 100)}
            className="transition-[stroke-dashoffset] duration-700 ease-out motion-reduce:transition-none"
          />
        )}
      </svg>
      {!props.decorative && (
        <span
          aria-hidden
          className="relative flex flex-col items-center text-center"
          style={{ maxWidth: Math.round(inner * 0.82) }}
        >
          <span
            data-score-ring-value=""
            className={cn(
              'tabular-nums leading-none',
              isLighthouse ? `font-mono font-normal ${LIGHTHOUSE[band].ink}` : 'font-semibold',
              props.valueClassName,
            )}
            style={props.valueClassName ? undefined : { fontSize: Math.max(9, Math.round(inner * 0.3)) }}
          >
            {isScored ? `${pct}${suffix}` : '—'}
          </span>
          {hasCaption && (
            <span
              data-score-ring-caption=""
              className="mt-1 max-w-full truncate text-[0.625rem] text-muted-foreground uppercase"
            >
              {label}
            </span>
          )}
        </span>
      )}
    </span>
  )
  // In the default look the ring is the outermost element and carries className itself; below, the
  // wrapper takes it. The visible label is hidden from screen readers because the ring's own label
  // includes it.
  if (!isLighthouse) return ring
  return (
    <span className={cn('inline-flex flex-col items-center gap-2', props.className)}>
      {ring}
      {label && (
        <span aria-hidden className="wrap-anywhere text-center text-sm">
          {label}
        </span>
      )}
    </span>
  )
}
