import { comparisonToMarkdown } from '@quendal/rich-content/artifacts/block-notes'
import type { Fields } from '@quendal/rich-content/written-fields'
import { type CriterionValue, parseComparison } from './comparison-data'
import { inDollars } from './cost'

const valueInWords = (type: string, value: CriterionValue): CriterionValue => {
  if (typeof value === 'boolean') return value ? 'Yes' : 'No'
  return type === 'cost' && typeof value === 'number' ? inDollars(value) : value
}

export function comparisonInWords(value: Fields): string | undefined {
  const comparison = parseComparison(value)
  if (!comparison) return undefined
  const criteria = comparison.criteria.map(({ name, type, values }) => ({
    name,
    values: values.map((each) => valueInWords(type, each)),
  }))
  return comparisonToMarkdown({ ...comparison, criteria })
}
