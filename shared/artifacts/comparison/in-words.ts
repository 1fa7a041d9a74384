import { comparisonToMarkdown } from '@quendal/rich-content/artifacts/block-notes'
import type { Fields } from '@quendal/rich-content/written-fields'
import { type ComparisonCriterion, type CriterionValue, parseComparison } from './comparison-data'
import { amountOfMoney } from './cost'

const valueInWords = ({ name, type }: ComparisonCriterion, value: CriterionValue): CriterionValue => {
  if (typeof value === 'boolean') return value ? 'Yes' : 'No'
  return type === 'cost' && typeof value === 'number' ? amountOfMoney(value, name) : value
}

export function comparisonInWords(value: Fields): string | undefined {
  const comparison = parseComparison(value)
  if (!comparison) return undefined
  const criteria = comparison.criteria.map((criterion) => ({
    name: criterion.name,
    values: criterion.values.map((each) => valueInWords(criterion, each)),
  }))
  return comparisonToMarkdown({ ...comparison, criteria })
}
