import { storedFieldTypeOf, type TableField } from '@quendal/data/types'
import { isUuid } from '@quendal/kit/format'
import { fieldDisplayName } from '../fields/display-name'
import { type PredictedRefusal, refusalOf } from './refusal'

const LIST_HINT =
  'FLD-5 / FLD-6: a list field stores the id of the option RECORD, because every pick-list is already a Table.'

/** A plain word for what a value is. Each follows "a". */
function kindOf(value: unknown): string {
  if (value === null || value === undefined) return 'blank'
  if (Array.isArray(value)) return 'list'
  if (typeof value === 'string') return 'text'
  if (typeof value === 'boolean') return 'yes or no'
  return typeof value === 'object' ? 'set of named values' : 'number'
}

/** Why one value does not fit the field's type. The field's rules are checked elsewhere. */
export function typeRefusals(field: TableField, value: unknown): PredictedRefusal[] {
  const wrongKind = (wants: string, hint: string) => [
    refusalOf(field, `${wants}, and it was given a ${kindOf(value)}`, hint),
  ]
  const isText = typeof value === 'string'
  switch (storedFieldTypeOf(field)) {
    case 'text':
      return isText ? [] : wrongKind('takes words', 'FLD-1: text.')
    case 'list':
      return isText ? [] : wrongKind('takes one of its choices', LIST_HINT)
    case 'range': {
      if (typeof value === 'number') return []
      const takesDates = field.config?.kind === 'date' || field.config?.kind === 'datetime'
      if (!isText || !takesDates) return wrongKind('takes a number', 'FLD-1: range.')
      if (!Number.isNaN(Date.parse(value))) return []
      return [refusalOf(field, `takes a date, and ${value} is not one`, 'FLD-1: range, of kind date.')]
    }
    case 'relation': {
      if (!isText) return wrongKind('points at a record', 'FLD-1: relation.')
      const hint = `REC-51: ${fieldDisplayName(field)} stores the id of a record, and what it was given is not an id at all.`
      return isUuid(value) ? [] : [refusalOf(field, 'points at something that is not there', hint)]
    }
    case 'boolean':
    case 'formula':
    case 'unknown':
      return []
  }
}
