/*
 * Shows one figure with its label and, if given, a trend, a hint and a goal with its bar. The
 * loading flag and the read settle into one of four states: loading, failed, unset or with a
 * value. The rest follows from that state: trend, goal and link need a value, while a button needs
 * only a read that is over and has not failed. Label, figure and foot carry ids, from which the
 * control lying over the tile takes its name and description.
 */
import { flag, knownWord, type WordOf } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { CountFailed, countReadState } from '@quendal/design-system/failed-count'
import { InfoHint } from '@quendal/design-system/hints/info-hint'
import { MOTION_PULSE } from '@quendal/design-system/layers/motion'
import { HostLink } from '@quendal/design-system/links'
import { ActionPhaseGlyph, useActionClick } from '@quendal/design-system/press'
import { Progress } from '@quendal/design-system/progress'
import { type ReadState, useHydrationLoading } from '@quendal/design-system/read-state'
import { NO_VALUE } from '@quendal/kit/no-value'
import { type ReactNode, useId } from 'react'
import { goalPercent, type KpiGoal } from './goal'
import { KpiTrend, type KpiTrendData } from './kpi-trend'

/**
 * The ink colours the figure, and the mark is the small square before the label, which neutral
 * does without.
 */
const TONES = {
  neutral: { ink: 'text-foreground', mark: undefined },
  good: { ink: 'text-success-ink', mark: 'bg-success' },
  warn: { ink: 'text-warning-ink', mark: 'bg-warning' },
  bad: { ink: 'text-destructive-ink', mark: 'bg-destructive' },
}

export interface KpiTileProps {
  label: string
  value?: ReactNode
  hint?: ReactNode
  /**
   * An unknown word, or none, counts as neutral.
   */
  tone?: WordOf<typeof TONES>
  /** Makes the tile a link while it shows a value. */
  href?: string
  /**
   * Not used while the tile is a link, since href goes first.
   */
  onSelect?: () => unknown
  /**
   * Marks the tile only while it is a button.
   */
  selected?: boolean
  /** What the figure means. */
  title?: string
  loading?: boolean
  read?: ReadState
  onRetry?: () => unknown
  trend?: KpiTrendData | null
  goal?: KpiGoal | null
  className?: string
}

/** One figure with its name. A figure that could not be read never looks like a zero. */
export function KpiTile({
  label,
  value,
  hint,
  tone: toneWord,
  href,
  onSelect,
  selected = false,
  title,
  loading: isLoading = false,
  read,
  onRetry = read?.onRetry,
  trend,
  goal,
  className,
}: KpiTileProps) {
  // Keeps the ids of several tiles on one page apart, so that each control is named by its own
  // label and figure.
  const id = useId()
  const state = countReadState({ read })
  // Either the flag or the read is enough to make the tile load. The marker belongs on the
  // outermost element, where it is spread below.
  const { loading, marker } = useHydrationLoading(isLoading || state === 'loading')
  const isReady = !loading && state !== 'failed'
  const hasValue = isReady && isGiven(value)
  // Loading, failed, hasValue and isUnset shut each other out, so the figure below shows exactly
  // one form.
  const isUnset = isReady && !hasValue
  const tone = TONES[knownWord(TONES, toneWord) ?? 'neutral']
  // Called even without an onSelect, because a hook may not depend on a condition.
  const { phase, onClick } = useActionClick(onSelect)

  // The whole tile answers to a press, but its hint is a button too: so the control lies over the tile, not around it.
  const control = {
    'aria-labelledby': `${id}-label ${id}-figure`,
    'aria-describedby': `${id}-foot`,
    className: 'focus-ring absolute inset-0 cursor-pointer rounded-[inherit] hover:bg-fill-secondary',
  }
  // With an href but no value there is no link. If an onSelect is given as well, the tile then
  // becomes a button, provided that the read is over and didn't fail.
  const isLink = href !== undefined && hasValue
  const isButton = !isLink && onSelect !== undefined && isReady
  return (
    <div
      data-look-surface="card"
      data-kpi-tile=""
      data-kpi-tile-unset={flag(isUnset && !isButton)}
      data-clickable={flag(isButton)}
      data-selected={flag(isButton && selected)}
      aria-busy={loading || undefined}
      {...marker}
      className={className}
    >
      <div data-kpi-tile-label="">
        {tone.mark && <span aria-hidden="true" className={cn('size-2 shrink-0 rounded-xs', tone.mark)} />}
        <span data-kpi-tile-name="" id={`${id}-label`} title={label}>
          {label}
        </span>
        {title && <InfoHint text={title} label={`What ${label} means`} className="z-1 self-end" />}
      </div>
      <div data-kpi-tile-figure="" className={tone.ink}>
        <span id={`${id}-figure`} className="wrap-break-word min-w-0 max-w-full">
          {loading ? (
            <span data-kpi-tile-loading="" className={cn('block h-[1lh] w-20 rounded-md bg-muted', MOTION_PULSE)} />
          ) : !isReady ? (
            <CountFailed label={label} onRetry={onRetry} />
          ) : hasValue ? (
            value
          ) : (
            <span data-kpi-tile-unset="" className="text-muted-foreground">
              {NO_VALUE}
            </span>
          )}
        </span>
        {trend && hasValue && <KpiTrend trend={trend} label={label} />}
      </div>
      <div data-kpi-tile-foot="" id={`${id}-foot`}>
        {isGiven(hint) && <p data-kpi-tile-hint="">{hint}</p>}
        {goal && hasValue && <GoalRow goal={goal} />}
      </div>
      {isLink && <HostLink href={href} {...control} />}
      {isButton && (
        <button
          type="button"
          aria-pressed={selected}
          aria-busy={phase === 'busy' || undefined}
          {...control}
          onClick={onClick}
        >
          {phase && <ActionPhaseGlyph phase={phase} className="absolute end-2 top-2 size-3.5" />}
        </button>
      )}
    </div>
  )
}

/**
 * Rendered only beside a value, so a goal never stands under a figure that is loading, failed or
 * unset.
 */
function GoalRow({ goal }: { goal: KpiGoal }) {
  const percent = goalPercent(goal)
  // Asks the numbers themselves, because the percent is rounded and capped: 996 of 1000 shows as
  // 100% but has not reached the goal, so the bar keeps its default tone. Without a target the
  // goal never counts as reached, even where goalPercent gives 100.
  const isReached = goal.target != null && goal.current >= goal.target
  return (
    <div className="mt-1 flex flex-col gap-1">
      <p className="flex justify-between gap-2">
        <span className="min-w-0 truncate">{goal.label}</span>
        <span className="tabular-nums">{percent}%</span>
      </p>
      <Progress
        value={percent}
        tone={isReached ? 'success' : 'default'}
        className="h-1"
        aria-label={`${goal.label}: ${percent}% of the goal`}
      />
    </div>
  )
}
