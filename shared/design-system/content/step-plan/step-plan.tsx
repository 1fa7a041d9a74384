/*
 * Draws steps as an ordered list in which each row has a round mark, a rail down to the next mark
 * and the step's words. The list works out what depends on position or selection and hands it to
 * the row, which settles the state and passes it on to the mark. Colours travel another way: they
 * are custom properties on the list element, which rows and marks inherit. Nothing is remembered
 * here, so selection and the response to a press belong to the caller.
 */
import { flag, knownWord, type Word, type WordOf } from '@quendal/design-system/attributes'
import { Badge } from '@quendal/design-system/badge'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { STATUS_COLORS, StatusDot } from '@quendal/design-system/status-dot'
import { ownValue } from '@quendal/kit/own-value'
import type { ComponentProps, CSSProperties, ReactNode } from 'react'

/**
 * The keys are the known states: they type a step's `state`, and the row looks it up among them.
 * `word` is spoken to screen readers, while `look` colours the mark.
 */
const STATES = {
  waiting: { word: 'Waiting', look: 'bg-background text-muted-foreground' },
  running: { word: 'Running', look: 'border-(--step-info) bg-info/15 text-info-ink' },
  done: { word: 'Done', look: 'border-success-fill bg-success-fill text-success-fill-foreground' },
  failed: { word: 'Failed', look: 'border-(--step-danger) bg-destructive/15 text-destructive-ink' },
  skipped: { word: 'Skipped', look: 'border-dashed bg-background text-muted-foreground' },
}

/**
 * Translates a pill's tone into the badge's variant. The names agree except for `danger`, which
 * the badge calls `error`; an unknown or absent tone ends up as `neutral`.
 */
const PILL_VARIANTS = {
  neutral: 'neutral',
  info: 'info',
  success: 'success',
  warning: 'warning',
  danger: 'error',
  brand: 'brand',
}

/** It is painted around the step, so that choosing one moves nothing sideways. */
const SELECTED_BOX =
  'rounded-xs bg-muted shadow-[0_0_0_0.375rem_hsl(var(--muted)),0_0_0_calc(0.375rem+1px)_hsl(var(--primary))]'

/**
 * Set on the list so that classes such as `border-(--step-info)` can read them further down; a
 * mark or rail outside the list would not have them. The cast is needed because React's style type
 * knows no custom properties.
 */
const DOT_COLORS = {
  '--step-info': STATUS_COLORS.info,
  '--step-danger': STATUS_COLORS.danger,
  '--step-success': STATUS_COLORS.success,
} as CSSProperties

export interface StepPill {
  readonly label: string
  readonly tone?: WordOf<typeof PILL_VARIANTS>
}

export interface Step {
  /**
   * Serves both as the React key and as what `selectedKey` is compared with, so it must be unique
   * within a plan.
   */
  readonly key: string
  readonly title: ReactNode
  readonly detail?: ReactNode
  readonly body?: ReactNode
  readonly pills?: readonly StepPill[]
  readonly footnote?: ReactNode
  /** Waiting, unless it says otherwise. */
  readonly state?: Word<keyof typeof STATES>
}

/**
 * Generic over the caller's own step type, so that the callbacks receive the very object that was
 * passed in, with its extra fields still typed.
 */
export interface StepPlanProps<Planned extends Step> extends Omit<ComponentProps<'ol'>, 'children'> {
  steps: readonly Planned[]
  label?: string
  /**
   * The index counts from 0, while the number drawn is one higher: pressing "Step 2" passes 1.
   * Without this handler the titles are plain text and not buttons.
   */
  onStepPress?: (step: Planned, index: number) => unknown
  selectedKey?: string | null
  /** Draws something at a step's end. */
  renderStepEnd?: (step: Planned, index: number) => ReactNode
  compact?: boolean
}

/** A plan as a numbered timeline: what will happen, what is running and what is done. */
export function StepPlan<Planned extends Step>(props: StepPlanProps<Planned>) {
  const { steps, label = 'Plan steps', onStepPress, selectedKey, renderStepEnd, compact, className, ...rest } = props
  // The style is taken out so that it can be merged after the colours, which lets a caller
  // override one of them without losing the rest. The other attributes are spread last and so win
  // over the list's own.
  const { style, ...attributes } = rest
  if (steps.length === 0) return null
  return (
    <ol
      data-slot="step-plan"
      aria-label={label}
      className={cn('flex flex-col', className)}
      style={{ ...DOT_COLORS, ...style }}
      {...attributes}
    >
      {steps.map((step, index) => (
        <StepRow
          key={step.key}
          step={step}
          number={index + 1}
          isLast={index === steps.length - 1}
          isSelected={selectedKey != null && selectedKey === step.key}
          compact={compact}
          onPress={onStepPress && (() => onStepPress(step, index))}
          end={renderStepEnd?.(step, index)}
        />
      ))}
    </ol>
  )
}

interface StepRowProps {
  step: Step
  number: number
  isLast: boolean
  isSelected: boolean
  compact: boolean | undefined
  onPress: (() => unknown) | undefined
  end: ReactNode
}

/**
 * Draws one step. The hidden sentence, such as "Step 2, Running.", comes before the title because
 * the number in the mark is hidden from screen readers.
 */
function StepRow({ step, number, isLast, isSelected, compact, onPress, end }: StepRowProps) {
  const { title, detail, body, pills = [], footnote } = step
  // A state that is absent or unknown becomes `waiting`, so the lookups in `STATES` below and in
  // the mark find an entry.
  const state = knownWord(STATES, step.state) ?? 'waiting'
  const titleClass = cn('wrap-anywhere min-w-0 font-semibold', compact ? 'text-sm' : 'text-base')
  // Space below the words, which also stretches the rail to the next mark. A selected step keeps
  // 0.125rem inside its painted box and gets 0.875rem as a margin outside it, together the 1rem of
  // a compact step, so that the box stays off the next step. The last step gets neither.
  const room = isSelected ? 'pb-0.5' : compact ? 'pb-4' : 'pb-6'
  return (
    <li
      data-slot="step-plan-step"
      data-state={state}
      data-selected={flag(isSelected)}
      aria-current={state === 'running' ? 'step' : undefined}
      className={cn('flex min-w-0 gap-3', isSelected && [SELECTED_BOX, !isLast && 'mb-3.5'])}
    >
      <div className="flex shrink-0 flex-col items-center gap-1">
        <StepMark state={state} number={number} />
        {!isLast && (
          <span
            data-slot="step-plan-rail"
            aria-hidden
            className={cn('w-px flex-1', state === 'done' ? 'bg-(--step-success) opacity-60' : 'bg-border')}
          />
        )}
      </div>
      <div className={cn('min-w-0 flex-1 space-y-1 pt-0.5', !isLast && room)}>
        <span className="sr-only">{`Step ${number}, ${STATES[state].word}.`}</span>
        <div className="flex min-w-0 flex-wrap items-baseline justify-between gap-x-3">
          {onPress ? (
            <Button
              variant="quiet"
              placement="inline"
              wrap
              data-slot="step-plan-title"
              className={cn(titleClass, '-ms-[0.25em]')}
              onClick={onPress}
            >
              {title}
            </Button>
          ) : (
            <span data-slot="step-plan-title" dir="auto" className={titleClass}>
              {title}
            </span>
          )}
          {isGiven(detail) && (
            <span dir="auto" className="shrink-0 text-footnote text-muted-foreground">
              {detail}
            </span>
          )}
        </div>
        {isGiven(body) && (
          <div
            data-slot="step-plan-body"
            dir="auto"
            className={cn('wrap-anywhere text-muted-foreground', compact ? 'line-clamp-2 text-xs' : 'text-sm')}
          >
            {body}
          </div>
        )}
        {pills.length > 0 && (
          <div data-slot="step-plan-pills" className="flex min-w-0 flex-wrap gap-1">
            {pills.map((pill, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two pills of a step may read alike.
              <Badge key={index} size="sm" variant={ownValue(PILL_VARIANTS, pill.tone) ?? 'neutral'}>
                {pill.label}
              </Badge>
            ))}
          </div>
        )}
        {isGiven(footnote) && (
          <div
            data-slot="step-plan-footnote"
            dir="auto"
            className="wrap-anywhere border-s-2 ps-2 text-footnote text-muted-foreground"
          >
            {footnote}
          </div>
        )}
        {end}
      </div>
    </li>
  )
}

/**
 * A check stands for done, "!" for failed, and the number for the other states. The check inherits
 * its colour from the mark's `look`, as it lies on a filled circle. The ring of a running step is
 * positioned absolutely, so it takes no room, and it is hidden when reduced motion is asked for.
 */
function StepMark({ state, number }: { state: keyof typeof STATES; number: number }) {
  return (
    <span
      data-slot="step-plan-mark"
      data-state={state}
      className={cn(
        'relative flex size-7 shrink-0 items-center justify-center rounded-full border-[1.5px] font-semibold text-xs tabular-nums',
        STATES[state].look,
      )}
    >
      {state === 'done' ? (
        <StatusDot tone="success" variant="check" className="size-3" style={{ color: 'inherit' }} />
      ) : (
        <span aria-hidden>{state === 'failed' ? '!' : number}</span>
      )}
      {state === 'running' && (
        <span
          aria-hidden
          className="orvek-step-ring absolute -inset-1.5 rounded-full border-(--step-info) border-[1.5px] motion-reduce:hidden"
        />
      )}
    </span>
  )
}
