/*
 * Draws one measured value with up to three additions: a count of rows without a value, its share
 * as bar and percentage, and its change against the prior window. The value itself is settled
 * first, as unknown, not measured or formatted text. The change is left out for a null value and
 * for a measure with `moment` set. Its text and its colour are decided apart, so a fall can still
 * be shown as good.
 */
import { fullMeasureText, measureText } from '@quendal/data-table/rules/drill/answer-words'
import { change } from '@quendal/data-table/rules/drill/change-and-share'
import type { DrillMeasure } from '@quendal/data-table/rules/drill/question'
import { cn } from '@quendal/design-system/cn'
import { formatPercent } from '@quendal/kit/format'
import { NO_VALUE } from '@quendal/kit/no-value'
import { ShareBar } from './share-bar'

interface DrillValueCellProps {
  measure: DrillMeasure
  value: number | null
  /** Of the group above. */
  share?: number | null
  prior?: number | null
  comparing?: boolean
  /** Of the share's bar. */
  color?: string
  /** How many rows of the group have no value. */
  unknown?: number
}

/** One measured value, with its share and its change. */
export function DrillValueCell({ measure, value, share, prior, comparing, color, unknown = 0 }: DrillValueCellProps) {
  return (
    <span className="inline-flex min-w-0 items-center justify-end gap-2 tabular-nums">
      <MeasuredValue measure={measure} value={value} unknown={unknown} />
      {measure.nulls === 'count' && unknown > 0 && (
        <span className="text-footnote text-muted-foreground">{unknown} unknown</span>
      )}
      {share != null && (
        <span
          data-orvek-drill-share=""
          title={`${formatPercent(share)} of the group above`}
          className="inline-flex items-center gap-1 text-footnote text-muted-foreground"
        >
          <ShareBar share={share} color={color} />
          <span className="min-w-8 text-end">{formatPercent(share)}</span>
        </span>
      )}
      {comparing && value !== null && !measure.moment && (
        <ChangeMark measure={measure} value={value} prior={prior ?? null} />
      )}
    </span>
  )
}

function MeasuredValue({ measure, value, unknown = 0 }: DrillValueCellProps) {
  // Must stay ahead of the null check: for a measure whose `nulls` is 'unknown', a single row
  // without a value hides even a number that was passed in.
  if (unknown > 0 && measure.nulls === 'unknown') {
    return (
      <span data-orvek-drill-unknown={unknown} title={`${unknown} without a value`} className="text-muted-foreground">
        Unknown
      </span>
    )
  }
  if (value === null) {
    return (
      <span role="img" title="Not measured" aria-label="Not measured" className="text-muted-foreground">
        {NO_VALUE}
      </span>
    )
  }
  return <span title={measure.formatFull && fullMeasureText(measure, value)}>{measureText(measure, value)}</span>
}

const signOf = (amount: number) => (amount > 0 ? '+' : amount < 0 ? '−' : '±')

/**
 * The percentage wins where there is one: a pct of -0.125 gives '−' and the text for 0.125.
 * Otherwise the absolute difference is shown, and a null difference reads 'new'. Amounts go in
 * without their sign, since signOf has already written it.
 */
function changeText(measure: DrillMeasure, difference: number | null, pct: number | null): string {
  if (pct !== null) return signOf(pct) + formatPercent(Math.abs(pct))
  if (difference === null) return 'new'
  return difference === 0 ? '±0' : signOf(difference) + measureText(measure, Math.abs(difference))
}

function ChangeMark({
  measure,
  value,
  prior,
}: Required<Pick<DrillValueCellProps, 'measure' | 'value'>> & { prior: number | null }) {
  const { change: difference, pct } = change(value, prior)
  // The comparison with 0 binds before `!==`. A difference of -3 with lowerIsBetter gives false
  // !== true, so it is good. A difference of 0 could also come out true here, which is why the
  // class name tests `difference` first and stays muted.
  const isGood = difference !== null && difference > 0 !== Boolean(measure.lowerIsBetter)
  return (
    <span
      data-orvek-drill-delta=""
      title={prior === null ? 'Nothing in the prior window' : `Before: ${fullMeasureText(measure, prior)}`}
      className={cn(
        'text-footnote',
        difference ? (isGood ? 'text-success-ink' : 'text-destructive-ink') : 'text-muted-foreground',
      )}
    >
      {changeText(measure, difference, pct)}
    </span>
  )
}
