import { displayLocale } from '@quendal/kit/format-time'
import { formatNumber } from '@quendal/kit/format-time/formatters'
import { NO_VALUE } from '@quendal/kit/no-value'
import { dimensionLabel } from './dimensions'
import { groupTitle } from './group-labels'
import type { DimensionRef, DrillDimension, DrillMeasure, DrillQuestion } from './question'

const plainNumber = (value: number) => formatNumber(value, displayLocale(), { maximumFractionDigits: 2 })

export function measureText({ format }: DrillMeasure, value: number | null): string {
  if (value === null) return NO_VALUE
  return format ? format(value) : plainNumber(value)
}

/** For titles and copies. */
export const fullMeasureText = (measure: DrillMeasure, value: number): string =>
  measure.formatFull?.(value) ?? measureText(measure, value)

export const refsText = (dimensions: readonly DrillDimension[], refs: readonly DimensionRef[]): string =>
  refs.map((ref) => dimensionLabel(dimensions, ref)).join(' › ')

/** The filters as one text; empty without any. */
export const filtersText = (
  dimensions: readonly DrillDimension[],
  { where }: Pick<DrillQuestion, 'where'>,
  emptyLabel?: string,
): string => where.map((filter) => groupTitle(dimensions, filter, emptyLabel)).join(' › ')
