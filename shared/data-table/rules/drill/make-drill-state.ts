/*
 * Puts together the state that a table's drill pieces read, from the configuration, the model, the
 * question and what has been answered already. The finished answers are passed on as they are,
 * while answerRows and chartAnswerRows compute answers for whatever rows they are given, with the
 * same question and model. Both return no answers when the question is refused or asks for
 * nothing.
 */
import { type AnsweredDrill, attributesOf, focusAttributesOf } from './answer-drill'
import { answerQuestion } from './answer-groups'
import { chartAnswers } from './chart-answers'
import type { DrillConfig } from './drill-config'
import type { DrillAnswers, DrillState } from './drill-state'
import type { DrillQuestion } from './question'
import { type DrillModel, readRows } from './row-values'

const NO_ANSWERS: DrillAnswers = {}

interface DrillParts<Row> {
  readonly config: DrillConfig<Row>
  readonly model: DrillModel<Row>
  readonly question: DrillQuestion
  readonly answered: AnsweredDrill
  readonly refusal: string | undefined
  readonly onQuestionChange: DrillState<Row>['onQuestionChange']
}

/** A drill that the page answers, as the table's pieces receive it. What isn't set has no member. */
export function drillState<Row>(parts: DrillParts<Row>): DrillState<Row> {
  const { config, model, question, answered, refusal, onQuestionChange } = parts
  const { dimensions, measures, windowDimension } = model
  const { headline, rootLabel, rowNoun, emptyLabel, cross, controls, base } = config
  const isGrouped = question.by.length > 0
  // A question asks for something once it has a group, a filter or a headline. With none of these,
  // or with a refusal, rows aren't even read.
  const isAsked = refusal === undefined && (isGrouped || question.where.length > 0 || headline !== undefined)
  // True means a chart without settings of its own, so that later code deals with one form.
  const chart = config.chart === true ? {} : config.chart
  const attributes = attributesOf(answered.facts, question, model)
  const focusAttributes = focusAttributesOf(answered.focusFacts, question, model)
  // Undefined marks a member to drop at the end, which is why empty lists of attributes become
  // undefined. The rows go along only when the question has both a comparison and a window.
  const optional: Partial<DrillState<Row>> = {
    rows: question.compare && question.window ? config.rows : undefined,
    windowDimension,
    error: refusal,
    chart,
    chartError: chart && refusal,
    headline,
    attributes: attributes.length > 0 ? attributes : undefined,
    focusAttributes: focusAttributes.length > 0 ? focusAttributes : undefined,
    rootLabel,
    rowNoun,
    emptyLabel,
    cross,
    controls,
    base,
  }
  return {
    dimensions,
    measures,
    question,
    onQuestionChange,
    answers: answered.answers,
    answerRows: (rows) => (isAsked ? answerQuestion(readRows(rows, model), question, model) : NO_ANSWERS),
    ...(chart && {
      // A chart needs groups to draw, so a filter or a headline alone isn't enough here.
      chartAnswerRows: (rows: readonly Row[]) =>
        isAsked && isGrouped ? chartAnswers(readRows(rows, model), question, model, chart) : NO_ANSWERS,
    }),
    ...Object.fromEntries(Object.entries(optional).filter(([, value]) => value !== undefined)),
  }
}
