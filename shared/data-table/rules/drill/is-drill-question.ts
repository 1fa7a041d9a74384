/*
 * Checks at run time that an unknown value has the shape of a drill question.
 */
import * as v from 'valibot'
import type { DrillQuestion } from './question'

const refs = v.array(v.string())
const nothingOr = <Schema extends v.GenericSchema>(schema: Schema) => v.optional(v.nullable(schema))

/**
 * Only the shape counts: a dimension or measure that doesn't exist still passes as a string. A new
 * member of the question needs an entry here, or its values go unchecked.
 */
const questionSchema = v.object({
  by: refs,
  across: nothingOr(v.string()),
  show: refs,
  where: v.array(v.object({ dim: v.string(), value: v.nullable(v.string()) })),
  window: nothingOr(v.string()),
  sort: nothingOr(v.object({ key: v.string(), direction: v.picklist(['asc', 'desc']) })),
  share: v.optional(v.boolean()),
  compare: nothingOr(v.picklist(['previous_period', 'same_period_last_year'])),
  path: v.optional(refs),
  limit: v.optional(v.number()),
})

/** For questions that were stored, as in the view of a table. */
export const isDrillQuestion = (value: unknown): value is DrillQuestion => v.is(questionSchema, value)
