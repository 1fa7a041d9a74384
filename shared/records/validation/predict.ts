/*
 * Works out, field by field, which of the given values would be refused, and returns the refusals
 * in the order of the fields. Each field passes through fieldRefusals, where an empty value, a
 * formula or a wrong list shape ends the check early; otherwise type, rules and count are checked
 * together and can give several refusals. Checks that find nothing yield undefined, which
 * predictedRefusals filters out at the end.
 */
import {
  type FieldRule,
  holdsAnyJson,
  isRelation,
  type RecordValues,
  storedFieldTypeOf,
  type TableField,
} from '@quendal/data/types'
import { ownValue } from '@quendal/kit/own-value'
import { fieldAppliesTo } from '../fields/record-types'
import { type PredictedRefusal, refusalOf } from './refusal'
import { comparesFields, ruleRefusal } from './rules'
import { typeRefusals } from './value-types'

type Found = PredictedRefusal | undefined

/**
 * A missing or zero relation_max means no limit. With a limit of 2, two things pass and three are
 * refused.
 */
function countRefusal(field: TableField, count: number): Found {
  const most = field.relation_max
  if (!isRelation(field) || !most || count <= most) return undefined
  return refusalOf(field, `points at ${count} things, and it can point at ${most} at most`, 'REC-51: relation_max.')
}

function fieldRefusals(field: TableField, values: RecordValues, recordType: string | null | undefined): Found[] {
  const value = ownValue(values, field.key)
  const takesLists = field.multi || holdsAnyJson(field)
  // Zero, false and an empty text are values here, not gaps. An empty list is a gap only where
  // lists are taken; elsewhere it goes on and is refused as a list.
  if (value === null || value === undefined || (takesLists && Array.isArray(value) && value.length === 0)) {
    return field.required ? [refusalOf(field, 'is required', `REC-51: the field ${field.key} of this table.`)] : []
  }
  if (storedFieldTypeOf(field) === 'formula') {
    const hint = `FLD-9: this formula computes on ${field.compute_on ?? 'write'}.`
    return [refusalOf(field, 'is worked out by the system, so it cannot be typed in', hint)]
  }

  const rules = (field.rules ?? []).filter((rule) => fieldAppliesTo(rule, recordType))
  // All the values go along with the checked one, because a rule that compares two fields has to
  // look up the other.
  const byRules = (some: readonly FieldRule[], checked: unknown) =>
    some.map((rule) => ruleRefusal(field, rule, checked, values))
  if (!field.multi) {
    if (Array.isArray(value) && !takesLists) {
      return [refusalOf(field, 'holds one value, and it was given a list', 'FLD-2: multi is off for this field.')]
    }
    return [...typeRefusals(field, value), ...byRules(rules, value)]
  }
  if (!Array.isArray(value)) {
    return [refusalOf(field, 'holds many values, so it takes a list', 'FLD-2: the multi modifier.')]
  }
  // A comparing rule run per item would set a single item against the other field's whole list,
  // and would repeat its refusal for each item.
  const itemRules = rules.filter((rule) => !comparesFields(rule))
  return [
    ...value.flatMap((item) => [...typeRefusals(field, item), ...byRules(itemRules, item)]),
    // Rules that compare two fields get the whole list, since the other field's value is a whole list as well.
    ...byRules(rules.filter(comparesFields), value),
    countRefusal(field, value.length),
  ]
}

/** What the store would refuse of these values, told without asking it. The store stays the judge. */
export function predictedRefusals(
  fields: readonly TableField[],
  values: RecordValues,
  recordType?: string | null,
): PredictedRefusal[] {
  return fields
    .filter((field) => fieldAppliesTo(field, recordType))
    .flatMap((field) => fieldRefusals(field, values, recordType))
    .filter((refusal) => refusal !== undefined)
}
