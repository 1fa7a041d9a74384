import { settingsDifferFromRendered, withRenderedSettings } from '@quendal/kit/format-time'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { jsonText } from './readers'
import { dateRangeText, readDateRange, storedValueText } from './record-text'
import { valueFormatById, valueFormatOfType } from './table'
import type { FieldFormat, FormattedValue, ValueFormat } from './value-format'

const DATE_RANGE_FORMAT: ValueFormat = { label: 'Date range', format: dateRangeText }

/**
 * A stored value through the format that its field names, else through that of its data type. It never throws and
 * never hides a value: one that the format refuses comes back as it is stored, with the reason.
 */
export function formatFieldValue(
  value: unknown,
  format?: FieldFormat | null,
  dataType?: string | null,
): FormattedValue {
  if (value === null || value === undefined || value === '') return { ok: true, text: '', empty: true }

  const isRange = format?.id !== 'json' && nullIfThrown(() => readDateRange(value)) !== null
  const entry = isRange ? DATE_RANGE_FORMAT : (valueFormatById(format?.id) ?? valueFormatOfType(dataType))
  const write = () => nullIfThrown(() => entry.format(value, format?.options ?? {}))

  const text = write()
  if (text === null) return refusal(value, entry)
  const hydrationText =
    nullIfThrown(() => entry.hydrationFormat?.(value)) ??
    (settingsDifferFromRendered() ? withRenderedSettings(write) : null)
  return { ok: true, text, empty: false, ...(hydrationText !== null && hydrationText !== text && { hydrationText }) }
}

function refusal(value: unknown, { label }: ValueFormat): FormattedValue {
  return {
    ok: false,
    text: nullIfThrown(() => storedValueText(value)) ?? jsonText(value),
    empty: false,
    reason: `This value is not a valid ${label.toLowerCase()} — showing the stored value instead.`,
  }
}
