import { oneOf } from '@quendal/data/stored-values'
import type { DisplayFormat, TableField } from '@quendal/data/types'
import { VALUE_FORMAT_IDS } from '@quendal/kit/format'
import { currencyOfSign } from '@quendal/kit/written-number'

type FormattedField = Pick<TableField, 'display_format' | 'unit' | 'parity_type'>

/** The code of the currency that a field names as its unit, by its sign or by its code. */
export function currencyCodeFor(unit: string | null | undefined): string {
  const name = unit?.trim()
  return name ? (currencyOfSign(name) ?? name.toUpperCase()) : 'USD'
}

const PERCENT_LABEL = /%|\b(?:percent(?:age)?|pct)\b/i
const PLACEHOLDER = /\{([^{}]+)\}/g
const OPERATORS = ['+', '-', '*', '/']

const money = (currency: string): DisplayFormat => ({ id: 'currency', options: { currency } })

/** How a field's numbers are shown: as the field says, else as its kind and unit suggest. */
export function fieldDisplayFormat(field: FormattedField): DisplayFormat | undefined {
  const id = oneOf(VALUE_FORMAT_IDS, field.display_format?.id)
  if (id) return { ...field.display_format, id }
  const unit = field.unit?.trim()
  switch (field.parity_type) {
    case 'currency':
      return money(currencyCodeFor(unit))
    case 'percent':
      return { id: 'percent' }
    case 'number':
    case 'integer':
    case 'decimal':
      return unit ? { id: 'number', options: { suffix: ` ${unit}` } } : undefined
    default:
      return undefined
  }
}

/** How the result of a formula is shown. Money stays money through arithmetic, unless something is divided by it. */
export function formulaDisplayFormat(
  formula: string,
  metric: Partial<Pick<TableField, 'label' | 'key' | 'unit'>>,
  fields: readonly (FormattedField & Pick<TableField, 'label' | 'key'>)[],
): DisplayFormat | undefined {
  const unit = metric.unit?.trim() ?? ''
  if (unit === '%' || PERCENT_LABEL.test(metric.label ?? '')) return { id: 'percent' }
  const currency = currencyOfSign(unit) ?? (/^[A-Z]{3}$/.test(unit) ? unit : undefined)
  if (currency) return money(currency)

  let found: DisplayFormat | undefined
  for (const { 0: placeholder, 1: name, index } of formula.matchAll(PLACEHOLDER)) {
    const field = fields.find(({ label, key }) => label === name || key === name)
    const format = field && fieldDisplayFormat(field)
    if (format?.id !== 'currency') continue
    const before = formula.slice(0, index).trimEnd().slice(-1)
    const after = formula
      .slice(index + placeholder.length)
      .trimStart()
      .slice(0, 1)
    if (before === '/') return undefined
    if (OPERATORS.includes(before) || OPERATORS.includes(after) || formula.trim() === placeholder) found ??= format
  }
  return found
}
