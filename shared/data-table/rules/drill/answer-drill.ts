import { answerQuestion } from './answer-groups'
import { isSameDimension } from './dimensions'
import type { DrillAnswers, DrillAttribute, FocusAttribute } from './drill-state'
import {
  attributeFields,
  attributeLabel,
  attributeWords,
  type GroupAttributes,
  groupAttributes,
} from './group-attributes'
import { groupValue } from './groups'
import type { CountedRows, Places } from './measures'
import { constantColumns } from './narrowed-columns'
import type { DrillQuestion } from './question'
import type { DrillModel, RowValues } from './row-values'
import { momentsOfWindow, placesInScope } from './scope'

/** Facts that the rows of a group share. */
interface Facts {
  readonly fields: readonly string[]
  readonly found: GroupAttributes
}

/** All that takes long about an answer. */
export interface AnsweredDrill {
  readonly answers: DrillAnswers
  /** Of the rows in the window that pass the filters. */
  readonly places: Places
  /** Of the outermost groups. */
  readonly facts: Facts
  /** Of the group that somebody went into, compared with the groups beside it. */
  readonly focusFacts: Facts
  /** Columns that would say the same of each of these rows. */
  readonly hiddenColumns: readonly string[]
}

const NO_FACTS: Facts = { fields: [], found: new Map() }
const NOTHING: AnsweredDrill = { answers: {}, places: [], facts: NO_FACTS, focusFacts: NO_FACTS, hiddenColumns: [] }

function factsOf(rows: CountedRows, ref: string, question: DrillQuestion, model: DrillModel<never>): Facts {
  const fields = attributeFields(rows, ref, model).filter(
    (key) => !question.where.some(({ dim }) => isSameDimension(dim, key)),
  )
  return { fields, found: groupAttributes(rows, ref, fields) }
}

interface AnswerOptions {
  /** Ids of the columns that have a value. */
  readonly columnIds: readonly string[]
  /** Why these rows can't be grouped. They are narrowed all the same. */
  readonly isRefused: boolean
  /** Something is asked beside the groups and filters. */
  readonly hasHeadline: boolean
}

export function answerDrill(
  values: RowValues,
  question: DrillQuestion,
  model: DrillModel<never>,
  { columnIds, isRefused, hasHeadline }: AnswerOptions,
): AnsweredDrill {
  const { by, where, across } = question
  const range = momentsOfWindow(question, values.zone)
  const scope = { windowDimension: model.windowDimension, range }
  const places = placesInScope(values, question, scope)
  const isAsked = by.length > 0 || where.length > 0 || hasHeadline
  if (isRefused || !isAsked) return { ...NOTHING, places }

  const [outer] = by
  const last = where.at(-1)
  const questionBefore = { ...question, where: where.slice(0, -1) }
  const focusFacts = last
    ? factsOf({ values, places: placesInScope(values, questionBefore, scope) }, last.dim, question, model)
    : NO_FACTS
  return {
    answers: answerQuestion(values, question, model),
    places,
    facts: outer === undefined || across ? NO_FACTS : factsOf({ values, places }, outer, question, model),
    focusFacts,
    hiddenColumns:
      last && by.length === 0 ? constantColumns(values, places, columnIds, question, focusFacts.fields) : [],
  }
}

export const attributesOf = (
  { fields, found }: Facts,
  { by }: DrillQuestion,
  model: DrillModel<never>,
): readonly DrillAttribute[] =>
  fields.map((key) => ({
    key,
    label: attributeLabel(model, key),
    read: (groups) => attributeWords(model, key, found.get(groupValue(groups, by[0] ?? ''))?.get(key)),
  }))

export const focusAttributesOf = (
  { fields, found }: Facts,
  { where }: DrillQuestion,
  model: DrillModel<never>,
): readonly FocusAttribute[] =>
  fields.map((key) => ({
    key,
    label: attributeLabel(model, key),
    value: attributeWords(model, key, found.get(where.at(-1)?.value ?? null)?.get(key)),
  }))
