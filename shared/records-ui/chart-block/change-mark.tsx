/*
 * Draws two small marks for numbers: a signed percentage with an arrow, and a ring for progress
 * towards a goal. They share no state and take units that differ: `percent` is 12 for 12%, while
 * `progress` is 0.12.
 */
import { cn } from '@quendal/design-system/cn'
import { displayLocale, formatNumber } from '@quendal/kit/format-time'

/** How much a number has changed. Only where there is a goal does a rise count as good. */
export function ChangeMark({ percent, hasGoal = false }: { percent?: number | null; hasGoal?: boolean }) {
  // A change of 0 is still written, as 0% without arrow or sign; only a missing or endless one
  // draws nothing.
  if (percent == null || !Number.isFinite(percent)) return null
  const tone =
    percent === 0 || !hasGoal ? 'text-muted-foreground' : percent > 0 ? 'text-success-ink' : 'text-destructive-ink'
  const digits = formatNumber(percent, displayLocale(), { maximumFractionDigits: 1 })
  return (
    <span className={cn('inline-flex shrink-0 items-center gap-1 text-footnote tabular-nums', tone)}>
      {percent !== 0 && (
        <svg aria-hidden="true" viewBox="0 0 8 6" className={cn('w-2', percent < 0 && 'rotate-180')}>
          <path d="M4 0 8 6H0z" fill="currentColor" />
        </svg>
      )}
      <bdi dir="ltr">
        {percent > 0 && '+'}
        {digits}%
      </bdi>
    </span>
  )
}

/** The share of a goal that is reached. */
export function ProgressRing({ progress }: { progress: number }) {
  // Only the arc is clamped. A progress of 1.3 draws a closed ring but says 130%.
  const share = Math.min(1, Math.max(0, progress))
  const percent = `${Math.round(progress * 100)}%`
  const [radius, stroke] = [18, 4]
  // The circumference is about 113, so a share of 0.25 makes a dash of about 28. The gap is a full
  // circumference long, which keeps a second dash from showing.
  const round = 2 * Math.PI * radius
  return (
    <svg role="img" aria-label={`${percent} of target`} viewBox="0 0 40 40" className="size-10 shrink-0">
      <circle cx={20} cy={20} r={radius} fill="none" strokeWidth={stroke} className="stroke-muted" />
      <circle
        cx={20}
        cy={20}
        r={radius}
        fill="none"
        strokeWidth={stroke}
        strokeDasharray={`${share * round} ${round}`}
        transform="rotate(-90 20 20)"
        className={progress >= 1 ? 'stroke-success' : 'stroke-primary'}
      />
      <text x={20} y={20} textAnchor="middle" dominantBaseline="central" fontSize={9} fill="currentColor">
        {percent}
      </text>
    </svg>
  )
}
