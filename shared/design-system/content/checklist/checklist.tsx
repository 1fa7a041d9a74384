import { flag, knownWord, type Word } from '@quendal/design-system/attributes'
import { isGiven, plainTextOf } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { CheckIcon15 } from '@quendal/icons/icons-15'
import type { ComponentProps, ReactNode } from 'react'

const MARKS = {
  done: { name: 'Done', look: 'border-success-fill bg-success-fill text-success-fill-foreground' },
  open: { name: 'Open', look: 'border-warning' },
  unknown: { name: 'Unknown', look: 'border-muted-foreground border-dashed' },
}

type ChecklistState = Word<keyof typeof MARKS>

export function ChecklistMark({ state, className }: { state: ChecklistState; className?: string }) {
  const word = knownWord(MARKS, state) ?? 'unknown'
  return (
    <span
      role="img"
      aria-label={MARKS[word].name}
      data-orvek-checklist-mark=""
      data-state={word}
      className={cn('grid size-4 shrink-0 place-items-center rounded-full border', MARKS[word].look, className)}
    >
      {word === 'done' && <CheckIcon15 className="size-3" />}
    </span>
  )
}

export const Checklist = ({ className, ...props }: ComponentProps<'ul'>) => (
  <ul data-orvek-checklist="" className={cn('grid min-w-0 gap-3', className)} {...props} />
)

export interface ChecklistItemProps extends Omit<ComponentProps<'li'>, 'title' | 'children'> {
  state: ChecklistState
  title: ReactNode
  /** A second line. */
  line?: ReactNode
  end?: ReactNode
}

export function ChecklistItem({ state, title, line, end, className, ...props }: ChecklistItemProps) {
  return (
    <li
      data-orvek-checklist-item=""
      data-state={state}
      className={cn(
        'grid grid-cols-[auto_minmax(0,1fr)] gap-x-2.5 gap-y-1.5 sm:grid-cols-[auto_minmax(0,1fr)_auto] sm:items-center',
        className,
      )}
      {...props}
    >
      <ChecklistMark state={state} className="mt-0.5 sm:mt-0" />
      <div className="min-w-0">
        <div className="truncate font-medium text-callout">{title}</div>
        {isGiven(line) && (
          <div title={plainTextOf(line)} className="truncate text-footnote text-muted-foreground">
            {line}
          </div>
        )}
      </div>
      {isGiven(end) && <div className="col-start-2 min-w-0 sm:col-start-3 sm:justify-self-end">{end}</div>}
    </li>
  )
}

export interface ChecklistMeterProps {
  label?: ReactNode
  met: number
  total: number
  end?: ReactNode
  tone?: Word<'success' | 'primary'>
  className?: string
}

const wholeCount = (count: number) => (Number.isFinite(count) ? Math.max(0, Math.trunc(count)) : 0)

/** How many of the points are met, each as a part of one bar. */
export function ChecklistMeter({ label, met, total, end, tone = 'success', className }: ChecklistMeterProps) {
  const all = wholeCount(total)
  const filled = Math.min(all, wholeCount(met))
  const isPrimary = tone === 'primary'
  return (
    <div className={cn('grid min-w-0 grid-cols-1 gap-1.5', className)}>
      <div className="flex items-baseline gap-2 text-footnote">
        <span className="min-w-0 flex-1 truncate">{label}</span>
        <span className="text-muted-foreground tabular-nums">{`${filled} of ${all}`}</span>
        {end}
      </div>
      {/* biome-ignore lint/a11y/useSemanticElements: the engine draws a meter of its own, in one piece. */}
      <div
        role="meter"
        aria-valuemin={0}
        aria-valuemax={all}
        aria-valuenow={filled}
        aria-label={`${filled} of ${all} met`}
        className="flex gap-0.5"
      >
        {Array.from({ length: all }, (_, index) => (
          <span
            // biome-ignore lint/suspicious/noArrayIndexKey: the parts are all alike.
            key={index}
            data-tone={tone}
            data-filled={flag(index < filled)}
            className={cn(
              'min-w-0 flex-1 rounded-full',
              isPrimary ? 'h-1' : 'h-1.5',
              index >= filled ? 'empty-track' : isPrimary ? 'bg-primary' : 'bg-success-fill',
            )}
          />
        ))}
      </div>
    </div>
  )
}
