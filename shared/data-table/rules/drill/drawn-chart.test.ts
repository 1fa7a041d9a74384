/*
 * Runs the chart from end to end: rows become a vocabulary and answers, and `drawnDrillChart`
 * turns those into a spec. The tests share one set of rows and check the series, the gaps, the
 * refusal and the rest.
 */
import { expect, test } from 'vitest'
import { emptyQuestion } from './change-question'
import { chartAnswers } from './chart-answers'
import { drawnDrillChart } from './drawn-chart'
import { readRows } from './row-values'
import { drillVocabulary } from './vocabulary'

/**
 * February stands first, so the periods must be sorted to come out right. Acme has 3 rows and Dune
 * 1.
 */
const ROWS = [
  ['02', 'Dune'],
  ['01', 'Acme'],
  ['02', 'Acme'],
  ['02', 'Acme'],
].map(([month, client]) => ({ at: `2025-${month}-05`, client }))

/**
 * The time and the series limit go to both calls, because each works out the plan for itself.
 */
function drawn(by: readonly string[], show = ['count'], seriesLimit?: number) {
  const vocabulary = drillVocabulary([{ accessorKey: 'at', format: { id: 'date' } }, { accessorKey: 'client' }], ROWS, {
    extraDimensions: [{ key: 'client', label: 'Client', kind: 'choice' }],
  })
  const model = { ...vocabulary, timeZone: 'UTC' }
  const question = { ...emptyQuestion(), by, show }
  const answers = chartAnswers(readRows(ROWS, model), question, model, { time: 'at:month', seriesLimit })
  return drawnDrillChart({ ...model, question, answers, time: 'at:month', seriesLimit })
}

test('each group is a series over the periods, and a period without it has none of it', () => {
  // Acme leads with 3 against 1. January has no Dune cell, which gives null and not 0.
  expect(drawn(['client'])).toMatchObject({
    stacked: true,
    series: [{ label: 'Acme' }, { label: 'Dune' }],
    data: [
      { period: 'Jan 2025', series0: 1, series1: null },
      { period: 'Feb 2025', series0: 2, series1: 1 },
    ],
  })
})

test('an answer by time alone is one series, and a missing measure is told', () => {
  expect(drawn(['at:month'])).toMatchObject({ stacked: false, data: [{ series0: 1 }, { series0: 3 }] })
  expect(drawn(['client'], ['gone'])).toBe('There is no Measure "gone" to chart.')
})

test('what has no series of its own stands in "Other", so that a bar is as high as its period', () => {
  // February has 3 rows, of which Acme has 2, so "Other" gets 1. In January Acme has the only row
  // and nothing is left over.
  expect(drawn(['client'], ['count'], 1)).toMatchObject({
    series: [{ label: 'Acme' }, { label: 'Other' }],
    data: [
      { period: 'Jan 2025', series0: 1, series1: null },
      { period: 'Feb 2025', series0: 2, series1: 1 },
    ],
  })
})
