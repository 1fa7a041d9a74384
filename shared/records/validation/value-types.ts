/*
 * Compares one value with the stored type of its field and returns the refusals to expect, or an
 * empty list when the value fits. The exported function picks the check by stored type, and a
 * value of the wrong kind goes through a local helper that puts what the field takes next to what
 * it was given. A relation takes one of two paths: with allowed tokens the value must be a link,
 * without them a bare id.
 */
import { holdsAnyJson, storedFieldTypeOf, type TableField } from '@quendal/data/types'
import { isUuid } from '@quendal/kit/format'
import { fieldOf } from '@quendal/kit/unknown-value'
import { fieldDisplayName } from '../fields/display-name'
import { linkTokensOf } from '../values/relation-value'
import { type PredictedRefusal, refusalOf } from './refusal'

const LIST_HINT =
  'FLD-5 / FLD-6: a list field stores the id of the option RECORD, because every pick-list is already a Table.'

/** A plain word for what a value is. Each follows "a". */
function kindOf(value: unknown): string {
  // This comes before the typeof tests because typeof null is 'object'; lists come next for the
  // same reason.
  if (value === null || value === undefined) return 'blank'
  if (Array.isArray(value)) return 'list'
  if (typeof value === 'string') return 'text'
  if (typeof value === 'boolean') return 'yes or no'
  return typeof value === 'object' ? 'set of named values' : 'number'
}

function linkRefusals(field: TableField, tokens: readonly string[], link: unknown): PredictedRefusal[] {
  const token = fieldOf(link, 'token')
  // Both halves must hold: a token that the field allows and a UUID as the id. Either one failing
  // gives the same refusal.
  if (tokens.some((allowed) => allowed === token) && isUuid(fieldOf(link, 'id'))) return []
  return [refusalOf(field, 'cannot point at that', `FLD-1: relation, to ${tokens.join(', ')}.`)]
}

/** Why one value does not fit the field's type. The field's rules are checked elsewhere. */
export function typeRefusals(field: TableField, value: unknown): PredictedRefusal[] {
  const wrongKind = (wants: string, hint: string) => [
    refusalOf(field, `${wants}, and it was given a ${kindOf(value)}`, hint),
  ]
  const isText = typeof value === 'string'
  switch (storedFieldTypeOf(field)) {
    case 'text':
      return isText || holdsAnyJson(field) ? [] : wrongKind('takes words', 'FLD-1: text.')
    case 'list':
      return isText ? [] : wrongKind('takes one of its choices', LIST_HINT)
    case 'range': {
      if (typeof value === 'number') return []
      // A number passes for a range of any kind, dates included. A text passes only for these two
      // kinds, and then only if Date.parse can read it.
      const takesDates = field.config?.kind === 'date' || field.config?.kind === 'datetime'
      if (!isText || !takesDates) return wrongKind('takes a number', 'FLD-1: range.')
      if (!Number.isNaN(Date.parse(value))) return []
      return [refusalOf(field, `takes a date, and ${value} is not one`, 'FLD-1: range, of kind date.')]
    }
    case 'relation': {
      const tokens = linkTokensOf(field)
      if (tokens.length > 0) return linkRefusals(field, tokens, value)
      if (!isText) return wrongKind('points at a record', 'FLD-1: relation.')
      const hint = `REC-51: ${fieldDisplayName(field)} stores the id of a record, and what it was given is not an id at all.`
      return isUuid(value) ? [] : [refusalOf(field, 'points at something that is not there', hint)]
    }
    // Values of these types are not judged here, so whatever is given passes.
    case 'boolean':
    case 'formula':
    case 'unknown':
      return []
  }
}
