/*
 * Draws when one side of a comparison was changed, as an inline label or as the same label in a
 * small muted line. Without a moment, a fixed text says so, so the place is never left blank.
 */
import { cn } from '@quendal/design-system/cn'
import { ClockGlyph } from '@quendal/icons/glyphs'
import { formatDateTime, formatRelativeTime } from '@quendal/kit/format-time'

/** When one side of a comparison was changed. */
export interface ChangeMoment {
  timestamp: string | number | Date
  /** What the moment means, as "Last saved". */
  label: string
  /**
   * Shown as `v3` for 3. Only `undefined` leaves it out, so version 0 is shown too.
   */
  version?: number | undefined
}

interface ChangeMomentProps {
  moment: ChangeMoment | undefined
  /**
   * Unless this is set, the `label` of the moment isn't drawn.
   */
  showMeaning?: boolean
}

const DATE_AND_ZONE = {
  year: 'numeric',
  month: 'short',
  day: 'numeric',
  hour: 'numeric',
  minute: '2-digit',
  timeZoneName: 'short',
} as const

export function ChangeMomentLabel({ moment, showMeaning = false }: ChangeMomentProps) {
  if (!moment) return <span className="text-muted-foreground">Change date unavailable</span>
  const { timestamp, label, version } = moment
  // The brackets are drawn only together with this text, so that they don't stand around nothing.
  const ago = formatRelativeTime(timestamp, { style: 'intl', fallback: '' })
  return (
    <span className="inline-flex flex-wrap items-center gap-x-1.5">
      {showMeaning && (
        <span className="inline-flex items-center gap-1">
          <ClockGlyph className="size-3" />
          {label}
        </span>
      )}
      {version !== undefined && <span>{`v${version}`}</span>}
      <span className="font-medium">{formatDateTime(timestamp, DATE_AND_ZONE, 'Date unavailable')}</span>
      {ago && <span>{`(${ago})`}</span>}
    </span>
  )
}

/**
 * Keeps `className` for the outer element and hands everything else on to the label.
 */
export const ChangeMomentLine = ({ className, ...props }: ChangeMomentProps & { className?: string }) => (
  <div className={cn('text-[0.625rem] text-muted-foreground', className)}>
    <ChangeMomentLabel {...props} />
  </div>
)
