import { cn } from '@quendal/design-system/cn'
import { ArrowDownRightGlyph, ArrowRightGlyph, ArrowUpRightGlyph } from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'
import { Fragment, type MouseEvent } from 'react'
import type { StatItem } from './read-stats'

const TREND_LOOKS = {
  up: { Arrow: ArrowUpRightGlyph, className: 'text-success-ink' },
  down: { Arrow: ArrowDownRightGlyph, className: 'text-destructive-ink' },
  flat: { Arrow: ArrowRightGlyph, className: 'text-muted-foreground' },
} as const

interface StatTileProps {
  stat: StatItem
  index: number
  /** Opens the figure's fields. */
  onEdit: ((event: MouseEvent) => void) | undefined
}

const TILE = 'flex min-w-0 flex-col gap-0.5 rounded-lg border border-border px-3 py-2.5 text-start'

export function StatTile({ stat, index, onEdit }: StatTileProps) {
  const { label, value, change, trend, hint } = stat
  const look = ownValue(TREND_LOOKS, trend)
  const figures = (
    <>
      <span data-stat-label="" className="wrap-anywhere text-footnote text-muted-foreground">
        {label}
      </span>
      <span data-stat-value="" className="wrap-anywhere font-semibold text-title tabular-nums">
        {/* A figure breaks between its groups, since half a number would be another one. */}
        {value.split(/(?<=[\d][,.'’])(?=\d)/).map((group, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a group is known by its place.
          <Fragment key={place}>
            {place > 0 && <wbr />}
            {group}
          </Fragment>
        ))}
      </span>
      {change !== undefined && (
        <span className={cn('flex items-center gap-1 text-footnote tabular-nums', look?.className)}>
          {look && <look.Arrow className="size-3 shrink-0" aria-hidden />}
          <span className="wrap-anywhere min-w-0">{change}</span>
        </span>
      )}
      {hint !== undefined && (
        <span data-stat-hint="" className="wrap-anywhere text-footnote text-muted-foreground">
          {hint}
        </span>
      )}
    </>
  )
  if (!onEdit) {
    return (
      <div data-stat-tile={index} className={TILE}>
        {figures}
      </div>
    )
  }
  return (
    <button
      type="button"
      data-stat-tile={index}
      title="Edit"
      className={cn(TILE, 'focus-ring cursor-pointer hover:border-primary')}
      onClick={onEdit}
    >
      {figures}
    </button>
  )
}
